/*
 * Shows a player with his fragments and his price, and asks the server to sign him. After a
 * successful request, recruit() works in a fixed order: the kept record, the tutorial's progress,
 * the currencies, the opener's callback and then the reveal. The layer itself goes last, after a
 * short delay.
 */
#include "growth/player_recruit_layer.h"

#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/show_layer.h"
#include "foundation/scenes/renewal.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"
#include "foundation/user/user_data.h"
#include "growth/player_center_scene.h"
#include "players/red_points.h"
#include "players/role_update.h"
#include "players/stars/introduction.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr Colour affordable{255, 255, 255}, tooExpensive{255, 90, 90};

}

// `done` has to be callable: it is called without a test, and an empty std::function would throw.
PlayerRecruitLayer::PlayerRecruitLayer(const Value& id, std::function<void()> done)
    : BasicLayer("JRV_Player_Recruit.json")
    , player(id)
    , recruited(std::move(done))
    , commitButton(get<Widget>("Button_Blue_Normal"))
{
    setZ(heights::belowCurrencies);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    commitButton.onTap([this] { recruit(); });
    const Role role = kept::role(player);
    get<Widget>("Text_Opinion_Number")
        .setText(text::format("%d/%d", {role.fragments(), players::fragmentsNeeded(role)}));
    const Value row = global_data::player_data[player];
    players::introduce(*this, player, row["start_star"].integer());
    get<Widget>("Player_Text_01").setText(row["describe"].text());
    showPrice(row);
    // The test asks the kept record afresh; what goes with it tells the opener and closes the
    // layer without a reveal.
    offers([this] { return Role(kept::role(player)).isSigned(); },
        [this] {
            recruited();
            removeSelf();
        });
}

void PlayerRecruitLayer::onEnter()
{
    BasicLayer::onEnter();
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(commitButton);
}

void PlayerRecruitLayer::updateUI(std::string_view event, const Value&)
{
    renewal::outdateCovered(*this, event);
}

void PlayerRecruitLayer::showPrice(const Value& row)
{
    // The price depends on the rank alone. Lists count from 1, so this is the first entry.
    const double gold = global_data::star_num[row["rank_id"]]["gold"].at(1).number();
    auto& price = get<TextLabel>("Coins_Number");
    price.setText(text::number(gold));
    // Having exactly the price is enough. Only the colour warns; the button stays usable.
    price.setColour(gold <= cUserData::user().gold ? affordable : tooExpensive);
}

// Whether he has the gold for it is the server's to say.
void PlayerRecruitLayer::recruit()
{
    if (!Actions::UpgradeRoleQualityReq(player))
        return;
    const Value role = SceneManager::getKeepData("UpgradeRoleQualityRes")["role_info"];
    // A reply about this player replaces his record. If it is about another but the kept record
    // has this one as signed, the work goes on as after a success. Otherwise the opener is told
    // and the layer stays open.
    if (role_update::isAbout(player, role))
        kept::replaceRole(role);
    else if (!Role(kept::role(player)).isSigned())
        return recruited(); // a late reply for somebody else: this one has been refused
    teachNext();
    Actions::currencyReq(Value::list());
    recruited();
    IconManager::drawCardAni(player);
    // Delayed, so that the layer is still there while the reveal begins.
    after(ShowLayer::darkens, [this] { removeSelf(); });
}

// Both modes save the same progress, but add_power has its guide removed first. In other modes
// nothing happens.
void PlayerRecruitLayer::teachNext()
{
    if (GuideManager::isGuide(mode::gift))
        GuideManager::saveProgress(mode::recruit);
    else if (GuideManager::isGuide(mode::add_power)) {
        GuideManager::removeGuide();
        GuideManager::saveProgress(mode::recruit);
    }
}
