/*
 * Prices one more star for a player, compares him before and after it, and carries the raise out.
 * The constructor reads stars, fragments, materials and cost once and everything later relies on
 * them, so the screen serves a single raise and then leaves. A tap on the button goes through
 * raise(), which checks and sends, to takeReply(), which stores the new record, and on to
 * showSuccess(), whose layer calls back to leave and to tell the roster.
 */
#include "players/stars/team_player_up_star_layer.h"

#include <algorithm>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "players/red_points.h"
#include "players/stars/fragment_sources.h"
#include "players/stars/star_panels.h"
#include "players/stars/star_success.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

enum Page { attributes = 1, sources = 2 };

constexpr players::SourceStyle sourceStyle{.match = "Panel_Label",
    .lock = "JRV_Player_Unlock.json",
    .found = "该物品在",
    .room = {210, 84},
    .cutsMotto = false};
constexpr Colour affordable{255, 255, 255};

}

// `next` is computed from `stars` and `cost` from `next`, so their order of declaration in the
// class matters. A player with all stars gets `next` equal to `stars`, and `cost` is then that of
// the star he already has.
TeamPlayerUpStarLayer::TeamPlayerUpStarLayer(const Value& argument, const SceneManager::Answer& roster)
    : PlayerScreen("JRV_Player_Update_1136x640.json", argument, roster)
    , stars(myinfo().stars())
    , next(std::min(stars + 1, players::mostStars))
    , cost(players::starCost(player, next))
    , fragments(myinfo().fragments())
    , materials(kept::itemCount(cost.material))
    , tabs({&get<Widget>("Cut_Page_Selected_01"), &get<Widget>("Cut_Page_Selected_02")}, [this](int page) {
        // Looks up widgets that only the constructor's body adds, so no page may be chosen before
        // both layouts are in.
        get<Widget>("JRV_Player_Update_ScrollView_01").setVisible(page == attributes);
        get<Widget>("JRV_Player_Update_ScrollView_02").setVisible(page == sources);
    })
{
    auto& pages = get<Widget>("ScrollView");
    pages.add(layouts::get("JRV_Player_Update_ScrollView_01.json"));
    pages.add(layouts::get("JRV_Player_Update_ScrollView_02.json"));
    showHeads();
    players::showStarCost(*this, cost, fragments, materials);
    showAttributes();
    players::listSources(get<ScrollView>("ScrollView_Sources"), player, sourceStyle);
    // Who cannot gain a star yet starts on the page that tells where to win fragments.
    tabs.choose(players::canGainStar(myinfo()) ? attributes : sources);
    get<Widget>("Button_Sure").onTap([this] { raise(); });
    get<Widget>("Equipment_Button_Close").onTap([this] { leave(); });
    // Comes after the general drawing, because it overwrites the cost texts and hides one of the
    // two heads.
    if (stars >= players::mostStars)
        showComplete();
    // Compares the live count of stars with the one taken at the opening. Once they differ, `next`
    // and `cost` describe a star he already has, so the second function leaves.
    offers([this] { return myinfo().stars() != stars; },
        [this] {
            leave();
            tellRoster("changed");
        });
}

void TeamPlayerUpStarLayer::showHeads()
{
    for (const std::string_view name : {"Player_Head_Before", "Player_Head_After"}) {
        const auto& head = get<Widget>(name);
        IconManager::show(head.get<Image>("JRVhead_18_01"), IconManager::playerPortrait(player));
        // Without a border for the player the picture from the layout stays.
        if (const auto* const tier = IconManager::getPlayerBorder(player))
            head.get<Image>("Quality_Blue_2_Background").setPicture(tier->icon);
    }
    star_row::show(*this, stars, star_row::icons);
    star_row::show(*this, next, star_row::secondIcons);
}

void TeamPlayerUpStarLayer::showComplete()
{
    players::showFragments(get<Widget>("Good_Opinion_Progress_Text"),
        get<LoadingBar>("Slice9_CombatDetailed_Yellow"), fragments, {});
    auto& account = get<TextLabel>("Position_material_01/Account");
    account.setText(text::number(materials) + "/MAX");
    account.setColour(mylib::greenColor);
    auto& gold = get<TextLabel>("Update_Cost/Update_Coin_Number");
    gold.setText("0");
    gold.setColour(affordable);
    setAvailable(get<Widget>("Button_Sure"), false);

    // One head is left, in the middle between the two.
    auto &head = get<Widget>("Player_Head_Before"), &after = get<Widget>("Player_Head_After");
    // Takes the midpoint: heads at x 200 and 600 leave one at 400.
    head.setPosition((head.position() + after.position()) * 0.5);
    after.setVisible(false);
    get<Widget>("Arrow").setVisible(false);

    // With the tabs gone, the page the constructor chose stays in view.
    for (const std::string_view tab : {"Cut_Page_Selected_01", "Cut_Page_Selected_02"})
        get<Widget>(tab).setVisible(false);
}

void TeamPlayerUpStarLayer::showAttributes()
{
    // The kept preview may be of another player, or there may be none. It counts only if its id
    // matches; otherwise the player is compared with himself and shows no growth.
    const Value role = myinfo(), preview = SceneManager::getKeepData("role.PreviewNextStarRes");
    players::showStarGrowth(
        *this, role, preview["role_template_id"].number() == player.number() ? preview : role);
}

void TeamPlayerUpStarLayer::raise()
{
    if (!Global_Config::isModeUnLock(unlock_ids::stars))
        return;
    // Fragments and materials are those counted at the opening, while gold is read at the tap.
    if (fragments < cost.fragments)
        return tips_layer::createFadeTips("球员碎片不足");
    if (materials < cost.materials)
        return tips_layer::createFadeTips("道具不足");
    if (cUserData::user().gold < cost.gold)
        return tips_layer::createFadeTips("金币不足");
    if (Actions::UpgradeRoleQualityReq(player))
        takeReply();
}

void TeamPlayerUpStarLayer::takeReply()
{
    // Goes out before the reply is examined, so also when that turns out to be for another player.
    Actions::currencyReq(Value::list());
    // Has to be a copy made before takeStar() writes the new record, or the comparison below would
    // have no earlier count to hold against the new one.
    const Role old = myinfo().copy();
    const Value told = SceneManager::getKeepData("UpgradeRoleQualityRes")["role_info"];
    players::takeStar(player, told);
    if (myinfo().stars() <= old.stars())
        return; // a late reply for somebody else: this one has been refused
    // The count handed over is the price of the star, not what remains: with 30 held and 20 needed
    // it is 20.
    game_common::updateItemInfoRes(
        Value::list({{{"item_template_id", cost.material}, {"item_count", cost.materials}}}));
    showSuccess(old);
}

void TeamPlayerUpStarLayer::showSuccess(const Role& old)
{
    cover(std::make_shared<StarSuccess>(old, myinfo(), [this] {
        leave();
        tellRoster("changed");
    }));
}
