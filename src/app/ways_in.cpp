/*
 * Reaches scenes and popups by the steps a player would take, tapping named buttons or calling
 * what stands behind them. A scene comes from a table of functions, with a plain transition for
 * those not in it. A popup comes from a table of button paths, then from one of functions, and
 * last by adding its layer with a subject picked from the user's own data. Paths begin with
 * app::openScreen, which leads back into app::enter, so one way may build on another. What has
 * opened is found out by comparing the stage before and after, once some frames have run.
 */
#include "app/ways_in.h"

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <string>
#include <vector>

#include "app/open_screen.h"
#include "engine/widgets/scroll_view.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/user/kept.h"
#include "hub/mode_open_manager.h"
#include "hub/town/event_windows.h"
#include "hub/town/resource_centre.h"
#include "hub/town/town_buildings.h"
#include "players/red_points.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

using SceneManager::addLayerClass;
using SceneManager::tranforScene;

// Seconds until a scene has faded in and the roster has all its cards, and until a popup has opened.
constexpr double untilSettled = 2, untilOpen = 0.5;
constexpr double longestMatch = 600; // seconds

// Rounds up to whole frames, as it goes on while less than the asked time has passed. What a tap
// sets off needs these frames before the next step can rely on it.
void pass(double seconds)
{
    for (double passed = 0; passed < seconds; passed += stage::frameSeconds)
        stage::frame();
}

// On the uppermost popup that has it. Of a list it is the first entry.
Widget& reachable(std::string_view name)
{
    const auto scene = stage::runningScene();
    Widget* found = nullptr;
    // Later children lie higher, hence the reverse order. A popup without the name leaves found
    // null, and the search goes on with the one below. Hidden popups are passed over.
    for (const auto& popup : std::views::reverse(scene->children()))
        if (!found && popup->visible())
            found = popup->find<Widget>(name);
    // When no visible child holds the name, the whole scene is searched.
    Widget& button = found ? *found : scene->get<Widget>(name);
    // For a list the tap must land on an entry, so a path can name just "ScrollView_player" to
    // choose the first player. An empty list is returned itself.
    const bool isFilled = button.kind() == WidgetKind::scrollView && !button.children().empty();
    return isFilled ? dynamic_cast<Widget&>(*button.children().front()) : button;
}

using Buttons = std::vector<std::string_view>;

// A message that soon fades isn't a screen.
bool isScreen(const Node& node)
{
    return dynamic_cast<const Layer*>(&node) || dynamic_cast<const ColourLayer*>(&node);
}

// Whether this brings a scene or a popup, and not only an alert.
bool opens(const std::function<void()>& act)
{
    const auto scene = stage::runningScene();
    // What stood there before act; a child that isn't in it counts as new.
    const auto before = scene->children();
    act();
    pass(untilOpen);
    const auto isNew = [&](const std::shared_ptr<Node>& child) {
        return isScreen(*child) && std::ranges::find(before, child) == before.end();
    };
    // An alert outweighs the rest: with one open the answer is false, even if a popup has come
    // too. A changed scene is enough by itself, and new children are only looked for when the
    // scene is still the same.
    return !cAlertLayer::isOpen()
        && (stage::runningScene() != scene || std::ranges::any_of(scene->children(), isNew));
}

// The scene has come. Shops offer first to buy what the user has no use for.
void settle()
{
    pass(untilSettled);
    if (const auto* const offer = stage::runningScene()->find<Widget>("JRV_Shop_Sold"))
        offer->get<Widget>("Button_Close").tap();
}

// all_of stops at the first button that opens nothing, so no later tap lands on a screen it wasn't
// meant for. An empty list gives true, which lets pressIn with {} just enter a scene.
bool press(const Buttons& buttons)
{
    return std::ranges::all_of(buttons, [](std::string_view name) {
        const auto scene = stage::runningScene();
        const bool leadsOn = opens([name] { reachable(name).tap(); });
        // A tap may lead to another scene instead of a popup. That needs longer than the half
        // second opens has waited, and the next button is looked for only after it.
        if (stage::runningScene() != scene)
            settle();
        return leadsOn;
    });
}

// Enters by openScreen and not by enter alone, so a scene that doesn't come ends in an exception
// before any button is tapped. The scene's own way is still used: for the battle this opens
// pve_JRV by its number, and that leads to openPVEMap.
bool pressIn(scene_mode scene, const Buttons& buttons)
{
    app::openScreen(std::to_string(int(scene)));
    settle();
    return press(buttons);
}

// --- scenes

// Who plays alone is in no guild. He founds one and takes in some of those who apply; the others wait.
void foundGuild()
{
    const Value terms{
        {"name", "篮球之家"}, {"logo_id", 1}, {"background_id", 1}, {"min_lv", 8}, {"need_confirm", 1}};
    // The order counts: the guild is created, then the user's data is asked for, and only then is
    // guild_id read from what is kept. The first request that fails ends the founding.
    if (!SceneManager::sendMessage("association.CreateAssociationReq", terms) || !Actions::UserInfoReq()
        || !Actions::currencyReq(Value::list()))
        return;
    const Value guild = kept::userInfo()["guild_id"];
    Actions::GuildApplyInfoReq(guild);
    // A copy, so that the loop keeps its list and its size whatever the replies below change in
    // the kept one.
    const Value others
        = SceneManager::getKeepData("association.GetApplyListMessageRes")["association_player"].copy();
    // at counts from 1, and the half is rounded down: of 5 who apply 2 are taken in and 3 wait, of
    // a single one none.
    for (std::size_t n = 1; n <= others.size() / 2; ++n)
        Actions::GuildAgreeJoinReq(guild, others.at(n)["member_id"]);
    Actions::LeaveMessageReq(guild, "欢迎大家");
}

void openGuild()
{
    // A guild_id of 0 or less means that he is in no guild.
    if (kept::userInfo()["guild_id"].number() <= 0)
        foundGuild();
    sceneGuild::enterGuild();
}

// Only scenes that need more than a plain transition stand here. Those left out, such as main or
// player_cover, are entered by tranforScene alone, so a new scene works without an entry as long
// as it needs no data or steps beforehand.
const std::map<scene_mode, void (*)()>& scenes()
{
    using namespace sceneMainMenu;
    static const std::map<scene_mode, void (*)()> ways{
        {scene_mode::battle,
            [] {
                pressIn(scene_mode::pve_JRV, {"Button_challenge", "Button_startGame"});
            }},
        {scene_mode::east_west, openEastWest},
        {scene_mode::pve_JRV, [] { openPVEMap(); }},
        {scene_mode::scout, [] { openBuilding("scoutButton"); }},
        {scene_mode::pve_SANGUO, [] { openSanGuoMap(); }},
        {scene_mode::pvp, pvpRequest},
        {scene_mode::equip, openEquip},
        {scene_mode::skill, openSkills},
        {scene_mode::props, openBag},
        {scene_mode::power_up, openDrinkFactory},
        {scene_mode::tactics, [] { openBuilding("traningCampButton"); }},
        {scene_mode::shop,
            [] {
                openJRVStore();
                settle();
            }},
        {scene_mode::player_trial, openTrials},
        {scene_mode::backtoback, openBackToBack},
        {scene_mode::league, [] { openBuilding("contestButton"); }},
        {scene_mode::GodMysical,
            [] {
                openResourceCentre();
                press({"Mod_Mystical_Equipment"});
            }},
        {scene_mode::guild, openGuild},
        {scene_mode::noGuild,
            [] {
                // When the request fails no transition follows. The running scene then stays the
                // same, by which openScreen knows that it has to throw.
                if (Actions::GuildInfoReq())
                    tranforScene(scene_mode::noGuild);
            }},
    };
    return ways;
}

// --- popups

struct Path {
    scene_mode scene;
    Buttons buttons; // each on what the one before it has opened
};

// For guildApplyLayer the guild's scene is entered and settles, Button_03 is tapped, its popup
// gets half a second, and then Button_01 is looked for from the uppermost popup down. So the order
// of buttons matters, and a name may stand twice: in guild_notice_layer the second Button_03 is
// looked for first on the popup that the first one has opened.
const std::map<std::string_view, Path>& paths()
{
    using enum scene_mode;
    static const std::map<std::string_view, Path> paths{
        {"GetPackageLayer", {main, {"ImageView_user_touxiang", "Information_Button_06"}}},
        {"PlayerCenterAddExpLayer", {player_cover, {"Button_Level_Update"}}},
        {"PlayerCenterAddPowerLayer", {player_cover, {"Button_Physical_Power"}}},
        {"TeamPlayerChangeEquipment", {player_cover, {"ScrollView_player", "Equipment2_bg"}}},
        {"TeamPlayerChangeSkill", {player_cover, {"ScrollView_player", "Icon_Frame_SanGuo1"}}},
        {"TeamPlayerInfo", {player_cover, {"ScrollView_player"}}},
        {"TeamPlayerUpStarLayer", {player_cover, {"ScrollView_player", "button_upgrade"}}},
        {"achievement_layer", {main, {"Achievement"}}},
        {"activitie_main_layer", {main, {"Button_Activity"}}},
        {"checkin_layer", {main, {"Button_comment"}}},
        {"guildApplyLayer", {guild, {"Button_03", "Button_01"}}},
        {"guildLogLayer", {guild, {"Button_01"}}},
        {"guildManagermentLayer", {guild, {"Button_03"}}},
        {"guildMemberLayer", {guild, {"Button_03", "Button_02"}}},
        {"guild_level_explain_layer", {guild, {"Button_02"}}},
        {"guild_message_layer", {guild, {"Button_11"}}},
        {"guild_notice_layer", {guild, {"Button_03", "Button_03"}}},
        {"guild_set_layer", {guild, {"Button_03", "Button_04"}}},
        {"guild_sponsor_layer", {guild, {"Button_04"}}},
        {"guild_sponsor_topten_layer", {guild, {"Button_04", "Button_04"}}},
        {"help_layer", {main, {"Button_Help"}}},
        {"honorShopPlayerViewLayer", {pvp, {"Button-Battle-Shop", "Button_Stage_Normal_0"}}},
        {"jrv_award_layer", {pve_JRV, {"Button_Chests_Gold"}}},
        {"playerInfo_layer", {pve_JRV, {"Image_medium_box"}}},
        {"pvp_rank_layer", {league, {"Button_Ranking_List"}}},
        {"recharge_layer", {main, {"Button_Store"}}},
        {"register_layer", {main, {"ImageView_user_touxiang", "Information_Button_03"}}},
        {"shop_item_info_layer", {shop, {"ScrollView"}}},
        {"task_layer", {main, {"Mission"}}},
        {"userInfoLayer", {main, {"ImageView_user_touxiang"}}},
        {"vip_layer", {main, {"Button_Store", "Button_Privilege"}}},
    };
    return paths;
}

// After a match of the league campaign, of which each quarter is skipped.
void openReport()
{
    // Without buttons this only enters the match and lets it settle.
    pressIn(scene_mode::battle, {});
    // cur_layer is expired while no popup stands, so the loop ends with the report. It taps every
    // half second and gives up after 600 seconds, 1200 taps, so a match without a report can't
    // hold it forever.
    for (double passed = 0; passed < longestMatch && SceneManager::state().cur_layer.expired();
         passed += untilOpen) {
        reachable("ui-battle-next").tap();
        pass(untilOpen);
    }
}

// For popups that a path of buttons alone doesn't reach. Each function runs inside opens, which
// compares the stage before and after the whole of it, so steps in between may go through other
// scenes.
const std::map<std::string_view, void (*)()>& openers()
{
    static const std::map<std::string_view, void (*)()> openers{
        {"NY_activitie_mian_layer", [] { eventWindows::openNewYear(); }},
        {"SnatchOpponentChooseLayer",
            [] {
                addLayerClass("PlayerPowerUpMainLayer"); // hears who has been found
                press({"Button_rugu", "Button_Gold_Search"});
            }},
        {"XMAS_activitie_mian_layer", [] { eventWindows::openChristmas(); }},
        {"activitie_layer", eventWindows::showActivityList},
        {"battle_report_layer", openReport},
        {"god_equip_layer",
            [] {
                pressIn(scene_mode::equip, {});
                // Tapped directly, as press would stop at a button that brings no new screen. Only
                // what stands after both taps is judged, by opens.
                for (const std::string_view button : {"CheckBox_God", "Button_upgrade_01"})
                    reachable(button).tap();
            }},
        {"mail_layer", [] { openBuilding("teamButton"); }},
        {"scroll_activitie_main_layer", ModeOpenManager::createRollActivitie},
        {"vip_shop", eventWindows::openDiamondShop},
    };
    return openers;
}

// --- what the others are about

// The first of his lineup.
Value player()
{
    // at counts from 1, so this is the same man that place 1 names.
    return {{"id", kept::team()["role_info_vec"].at(1)["role_template_id"]}, {"place", 1}};
}

// Only fragments of him are there.
Value missingPlayer()
{
    // No stars means that he hasn't been won yet. If he needs 30 fragments, 29 still qualify and
    // 30 don't. When nobody fits, the empty Value goes to the popup as its argument.
    for (const Value& role : kept::roles()) {
        if (role["stars"].number() == 0
            && role["same_role_num"].number() < players::fragmentsNeeded(role).number())
            return {{"id", role["role_template_id"]}};
    }
    return {};
}

Value evolvingPlayer()
{
    // Takes the first row in the table's order whose relation_id is a player the user has with at
    // least one star. The row's key is turned into a number for item.
    for (const auto& [card, row] : global_data::gp_player_data.fields())
        if (kept::role(row["relation_id"])["stars"].number() > 0)
            return {{"id", row["relation_id"]}, {"item", Value(card).number()}};
    return {};
}

Value exchangeablePiece()
{
    for (const Value& piece : kept::equipment())
        if (equipment::isExchangeable(piece))
            return {{"equip_id", piece["equip_id"]}};
    return {};
}

// Holds functions and not values, because the subject has to be picked when the popup is opened,
// from what askForClub has just brought.
const std::map<std::string_view, Value (*)()>& subjects()
{
    static const std::map<std::string_view, Value (*)()> subjects{
        {"PlayerGPLayer", evolvingPlayer},
        {"TeamPlayerInformation", player},
        {"TeamPlayerPropLayer", player},
        {"TeamPlayerTalentUpgrade", player},
        {"TeamPlayerUpgradeAddFriendlyLayer", missingPlayer},
        {"TeamPlayerUpgradeLayer", player},
        {"TeamPlayerUpgradeSuccessLayer", player},
        {"bigStar_layer", player},
        {"equip_change_layer", exchangeablePiece},
        {"playertips_layer", player},
    };
    return subjects;
}

// All that popups read from what is kept, when their own openers have asked for it.
void askForClub()
{
    Actions::RoleInfoReq();
    Actions::TeamInfoReq();
    Actions::ItemInfoReq();
    Actions::EquipInfoReq();
    Actions::SkillInfoReq();
    Actions::TacticsInfoReq();
    Actions::JRVStageMapReq();
    Actions::ServerTimeReq();
}

}

void app::enter(scene_mode scene)
{
    const auto way = scenes().find(scene);
    way == scenes().end() ? tranforScene(scene) : way->second();
}

bool app::openPopup(std::string_view name, const Value& argument)
{
    // A given argument passes by all tables: the layer is added by its class at once. No frames
    // run here, so cur_layer tells whether it stands.
    if (!argument.isNone()) {
        addLayerClass(name, argument);
        return !SceneManager::state().cur_layer.expired();
    }
    // False means that a button on the path opened nothing. A scene that doesn't come throws out
    // of pressIn instead.
    if (const auto path = paths().find(name); path != paths().end())
        return pressIn(path->second.scene, path->second.buttons);
    if (const auto opener = openers().find(name); opener != openers().end())
        return opens(opener->second);
    // Has to come before the subject is chosen, since those functions read the kept team, roles
    // and equipment.
    askForClub();
    const auto subject = subjects().find(name);
    // A name that is in none of the tables is still tried, with an empty Value as its argument.
    return opens([&] { addLayerClass(name, subject == subjects().end() ? Value() : subject->second()); });
}
