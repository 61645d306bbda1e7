/*
 * Shows what a player's next star takes and asks the server for it. His stars, the cost and his
 * stocks are read once in the constructor, and the later methods work with those numbers; only the
 * gold is looked up afresh. A tap leads to ask(), the user's consent to raise(), and when the
 * animation of the new star has ended, the success screen opens in place of this one.
 */
#include "attic/players/team_player_upgrade_layer.h"

#include <algorithm>
#include <utility>

#include "attic/players/ground.h"
#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "players/role_update.h"
#include "players/stars/star_panels.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

constexpr int effectOrder = 100;
constexpr double untilSuccess = 0.5; // seconds after the star has come

}

// The members depend on each other in the order in which the class declares them: stars gives the
// cost, and the cost names the items to count. The next star is held at the highest, so a player
// with all stars still gets a cost that exists.
TeamPlayerUpgradeLayer::TeamPlayerUpgradeLayer(const Value& argument, SceneManager::Answer roster)
    : PlayerScreen("JRV_Player_Update.json", argument, std::move(roster))
    , stars(players::ownedRole(player)["stars"].integer())
    , cost(players::starCost(player, std::min(stars + 1, players::mostStars)))
    , fragments(myinfo()["same_role_num"].number())
    , materials(kept::itemCount(cost.material))
    , substitutes(kept::itemCount(cost.substitute))
{
    players::showGround(*this);
    setData();
    get<Widget>("Button_Blue_Normal").onTap([this] { ask(); });
    get<Widget>("JRV_Player_Update_Button/Equipment_Button_Close").onTap([this] {
        leave("TeamPlayerInformation");
    });
    // A number of stars other than at the opening means that the cost shown is no longer his.
    offers([this] { return myinfo().stars() != stars; },
        [this] {
            leave("TeamPlayerInformation");
            tellRoster("changed");
        });
}

Widget& TeamPlayerUpgradeLayer::star(int number) const
{
    return get<Widget>(text::format("Player_Stars/SanGuo_Evaluate_Star_Before_%02d", {number}));
}

// --- what it takes

void TeamPlayerUpgradeLayer::setData()
{
    auto& head = get<Image>("Player_Update_Process_Before/JRVhead_18");
    IconManager::show(head, IconManager::playerPortrait(player));
    tips_layer::explainWhileHeld(head, player);
    // Stars still to come are made transparent: with 3 stars, those from 4 on. They keep their
    // place, where raise() puts its effect before it makes the star opaque.
    for (int number = stars + 1; number <= players::mostStars; ++number)
        star(number).setOpacity(0);

    players::showStarCost(*this, cost, fragments, materials);
    const Value quality = global_data::quality[global_data::item[cost.material]["QUALITY"]];
    auto& frame = get<Image>("Position_material_01/Equipment_Icon/Icon_Quality");
    // A quality without a picture leaves the frame of the layout.
    if (const std::string picture = quality["filename"].text(); !picture.empty())
        frame.setPicture(picture);
    showSubstitute();
}

void TeamPlayerUpgradeLayer::showSubstitute()
{
    // Without a substitute the two name labels stay but hold just a space, while the texts and
    // numbers around them are hidden.
    const std::string name = cost.substitute ? IconManager::getItemName(cost.substitute) : " ";
    for (const std::string_view label : {"Good_Opinion_Text_02", "Good_Opinion_Text_02_01"})
        get<Widget>(label).setText(name);
    for (const std::string_view label :
        {"Good_Opinion_Text_01", "Good_Opinion_Text_03", "Good_Opinion_Number_01", "Good_Opinion_Number_02"})
        get<Widget>(label).setVisible(bool(cost.substitute));
    get<Widget>("Good_Opinion_Number_01").setText(text::number(cost.substitutes));
    get<Widget>("Good_Opinion_Number_02").setText(text::number(substitutes));
}

std::string_view TeamPlayerUpgradeLayer::isToNext() const
{
    // Only the first thing missing is told, in the order of material, gold and fragments.
    if (materials < cost.materials)
        return "材料不足";
    if (cUserData::user().gold < cost.gold)
        return "金币不足";
    // Substitutes fill in for fragments only up to the number that the cost allows. With 50
    // fragments asked, 10 substitutes allowed and 30 owned, 42 fragments count as 52 and suffice,
    // while 38 count as 48 and don't.
    if (fragments + std::min(cost.substitutes, substitutes) < cost.fragments)
        return "碎片不足";
    return {};
}

// --- the new star

void TeamPlayerUpgradeLayer::ask()
{
    if (const std::string_view missing = isToNext(); !missing.empty())
        return mylib::showAlert(missing);
    if (stars >= players::mostStars)
        return mylib::showAlert("星级已满，无法继续升阶");
    mylib::showAlert(
        "球员提升星阶后，工资帽会有略微增加。确定继续吗？", [] {}, [this] { raise(); });
}

// The result writes the new values down: until then his record stays as it was.
void TeamPlayerUpgradeLayer::raise()
{
    if (!Actions::UpgradeRoleQualityReq(player))
        return;
    Actions::currencyReq(Value::list());
    const Value told = SceneManager::getKeepData("UpgradeRoleQualityRes")["role_info"];
    // All three have to hold to stop here. A reply without role_info goes on, and so does one for
    // somebody else when the record has already gained a star.
    if (told && !role_update::isAbout(player, told) && myinfo()["stars"].number() <= stars)
        return; // a late reply for somebody else: this one has been refused
    // Both stay locked until the next screen comes; a second tap during the animation would ask
    // for another star.
    for (const std::string_view button : {"Button_Blue_Normal", "Equipment_Button_Close"})
        get<Widget>(button).setTouchable(false);

    // This star exists, since ask() has turned away a player who has them all.
    auto& gained = star(stars + 1);
    const auto effect = cFX::playerPowerUp();
    effect->setPosition(gained.position());
    gained.parent()->add(effect, effectOrder);
    // The captured reference leads to the widget itself and not to a local, so it still holds when
    // the animation ends after this method.
    cFX::addAnimationEndEventHandle(effect, [this, &gained] {
        gained.setOpacity(255);
        after(untilSuccess, [this] { openInstead("TeamPlayerUpgradeSuccessLayer", {{"id", player}}); });
    });
}
