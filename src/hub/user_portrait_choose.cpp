/*
 * Fills the popup once, in the constructor, with a framed portrait for each signed role whose card
 * has rank_id 1. A tap on a portrait only asks for confirmation; the confirmed choice goes to
 * change(), which sends the request and, when that succeeds, updates the user's record and
 * notifies the interface.
 */
#include "hub/user_portrait_choose.h"

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"

namespace {

constexpr int abreast = 5;
constexpr int bestRank = 1; // S

// The town hears of it and shows the new portrait.
void change(const Value& player)
{
    // When the request fails, the function ends before the record is touched, so the old portrait
    // id stays.
    if (!Actions::ChangeHeadReq(player))
        return;
    mylib::showAlert("更换头像成功");
    // Written before the notification, so that whoever redraws on it already reads the new id.
    cUserData::user().user_portrait_id = player.integer();
    SceneManager::notifyUpdateUI("updateUserPortrait");
}

}

Value UserPortraitChoose::players()
{
    const Value best = Value::list();
    for (const Role role : kept::roles())
        if (role.isSigned() && role.card()["rank_id"] == Value(bestRank))
            best.push(role.id());
    return best;
}

UserPortraitChoose::UserPortraitChoose()
    : BasicLayer("JRV_Players_Head_Setting.json")
{
    get<Widget>("Button_4").onTap([this] { removeSelf(); });
    auto& heads = get<ScrollView>("ScrollView");
    const std::shared_ptr<Widget> pattern = layouts::get("JRV_Players_Head_Setting_Button_Head.json");
    for (const Value& player : players()) {
        const std::shared_ptr<Widget> head = pattern->clone();
        auto& frame = head->get<Widget>("Players_Avatar_Background_1_0");
        IconManager::show(frame.get<Image>("JRV_Head_Demo"), IconManager::playerPortrait(player));
        frame.onTap([player] {
            mylib::showAlert(
                "确定更换头像么?", [] {}, [player] { change(player); });
        });
        heads.add(head);
    }
    // The width that five heads leave free is split into six gaps, one more than the heads in a
    // row: 620 wide with heads of 100 gives (620 - 500) / 6 = 20.
    heads.lineUp((heads.size().width - abreast * pattern->size().width) / (abreast + 1), abreast);
}
