/*
 * Lists the gifts of the level table, which are claimed in order. What has been claimed is a
 * single number, cur_level_award in the activities of the window: gifts up to it are taken, and
 * those above it are open once the user's level suffices. A claim moves the number on, hands out
 * what lies between and builds the list anew.
 */
#include "events/activity/level_gifts_page.h"

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr int lasting = 30; // days after that on which the account was made
constexpr double rowGap = 6;

int gifts()
{
    return int(global_data::level_package.size());
}

}

LevelGiftsPage::LevelGiftsPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Level_Up.json")
{
    constexpr clocks::Zone zone = clocks::Zone::device;
    clocks::Date lastDay = clocks::date(std::int64_t(kept::userInfo()["create_time"].number()), zone);
    lastDay.day += lasting;
    // An account made on 20 January gives day 50 of month 1 here; going to seconds and back makes
    // it 19 February.
    lastDay = clocks::date(clocks::seconds(lastDay, zone), zone); // it lies in another month
    get<Widget>("Image/Label_5")
        .setText(text::format("本活动截止%d月%d日23:59结束。", {lastDay.month, lastDay.day}));
    showList();
}

claims::State LevelGiftsPage::stateOf(int gift) const
{
    // The level was fixed when the window opened, so one gained since then does not count here.
    if (window.userLevel < global_data::level_package[gift]["level"].integer())
        return claims::State::outOfReach;
    return gift <= window.activities["cur_level_award"].integer() ? claims::State::claimed
                                                                  : claims::State::claimable;
}

bool LevelGiftsPage::hasNews() const
{
    for (int gift = 1; gift <= gifts(); ++gift)
        if (stateOf(gift) == claims::State::claimable)
            return true;
    return false;
}

void LevelGiftsPage::showList()
{
    auto& list = get<ScrollView>("ScrollView_Level_Up");
    // claim() calls this again, and without clearing, the old rows would stay beside the new ones.
    list.removeChildren();
    for (int gift = 1; gift <= gifts(); ++gift) {
        const Value package = global_data::level_package[gift];
        const auto row = layouts::get("Activitie_Level_Up_Unit.json");
        row->get<Widget>("Label_Level").setText(package["level"].text());
        claims::showGifts(*row, package["normal_id"], package["normal_num"], "Label");
        auto& button = row->get<Widget>("Button_Receive");
        button.onTap([this] { claim(); });
        claims::show(button, stateOf(gift));
        list.add(row);
    }
    list.lineUp(rowGap);
}

// The server gives out the next one in order, whichever button was tapped.
void LevelGiftsPage::claim()
{
    if (!Actions::GetLevelAwardReq())
        return;
    // Has to be read before the new number replaces it. If it goes from 2 to 4, gifts 3 and 4 are
    // received.
    const int before = window.activities["cur_level_award"].integer();
    const Value now = SceneManager::getKeepData("GetLevelAwardRes")["cur_level_award"];
    window.activities.set("cur_level_award", now);
    for (int gift = before + 1; gift <= now.integer(); ++gift) {
        const Value package = global_data::level_package[gift];
        claims::receive(claims::rewards(package["normal_id"], package["normal_num"]));
    }
    showList();
    window.markNews();
    Actions::currencyReq(Value::list());
}
