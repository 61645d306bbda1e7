/*
 * Connects the town's buildings and menu keys with what they open, by way of two tables.
 * openBuildings() registers every building for the tutorial, then either makes it a tap target on
 * the map or, where its mode isn't offered, turns it into mere scenery. Most openers first ask the
 * server for what the next screen shows and go there only when all of it was granted. showLocks()
 * can be called again by itself when the user's level has changed.
 */
#include "hub/town/town_buildings.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/pictures/program.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/shader.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "hub/town/resource_centre.h"
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

namespace {

using Global_Config::isModeUnLock;
using SceneManager::tranforScene;

constexpr int always = 0; // opens at no level

// The tutorial's overlay, which may have led there, would lie over the layer.
void addLayerWithoutGuide(std::string_view name)
{
    GuideManager::removeGuide();
    SceneManager::addLayerClass(name);
}

// --- what the buildings lead to

void openMail()
{
    if (Actions::MailListReq())
        addLayerWithoutGuide("mail_layer");
}

void openVipTrials()
{
    if (Actions::VIPTrialInfoReq())
        tranforScene(scene_mode::player_trial, {}, true);
}

void openContest()
{
    // The requests go out one after the other, and the first refusal stops the rest and the change
    // of scene.
    if (Actions::LeaguePanelReq() && Actions::TeamInfoReq() && Actions::RoleInfoReq()
        && Actions::ItemInfoReq())
        tranforScene(scene_mode::league);
}

void openTactics()
{
    if (Actions::RoleInfoReq() && Actions::ItemInfoReq() && Actions::TeamInfoReq()
        && Actions::TacticsInfoReq() && Actions::ServerTimeReq())
        tranforScene(scene_mode::tactics);
}

// Its reply opens the scouting screen.
void openScouting()
{
    Actions::ScoutInfoReq();
}

void openGuild()
{
    // A no here ends it before the server is asked for anything.
    if (!sceneGuild::askMembership())
        return;
    // A guild number above 0 means that he is a member. Others need the guild information first
    // and land in the scene for those without a guild.
    if (kept::userInfo()["guild_id"].number() > 0)
        sceneGuild::enterGuild();
    else if (Actions::GuildInfoReq())
        tranforScene(scene_mode::noGuild);
}

// --- the buildings, in the order in which they take taps

struct Building {
    // `name` is the tutorial's word for the building, `place` the widget in the layout.
    std::string_view name, place;
    int unlock;
    void (*open)();
    std::string_view scenery = {}; // its picture where it opens nothing
    bool opensAtOnce = false;
};
// Since the order decides who takes a tap, moving a row can change what opens where places
// overlap. The map's handlers keep references to these rows, which is sound because the table
// lasts as long as the program.
constexpr Building buildings[]{
    {"backToBackButton", "Panel_backToBack", unlock_ids::ladder, sceneMainMenu::openBackToBack},
    {"pveButton", "Panel_jrv_stadium", always, [] { sceneMainMenu::openPVEMap(); }},
    {"teamButton", "Panel_team", always, openMail, {}, true},
    {"storeButton", "Panel_jrv_store", unlock_ids::leagueShop, sceneMainMenu::openJRVStore,
        "Town-store-Scenery.png"},
    {"pvpButton", "Panel_qualifying", unlock_ids::arena, sceneMainMenu::pvpRequest},
    {"trainButton", "Panel_battle_east_west", unlock_ids::vipTrials, openVipTrials, "Town-trial-Scenery.png"},
    {"contestButton", "Panel_equip_menu", unlock_ids::contest, openContest, "Town-contest-Scenery.png"},
    {"traningCampButton", "Panel_training_camp", unlock_ids::tacticsTraining, openTactics,
        "Town-tactics-Scenery.png"},
    {"powerupButton", "Panel_drink_factory", unlock_ids::drinkFactory, openResourceCentre},
    {"sanguoButton", "Button_sanguo_chuanyu", unlock_ids::sanguo, [] { sceneMainMenu::openSanGuoMap(); }},
    {"scoutButton", "Panel_scout_center", always, openScouting},
    {"clubButton", "Panel_Club", unlock_ids::guilds, openGuild},
};

// Neither its name nor a sign makes anybody tap it.
void becomeScenery(const Building& building, const Widget& place)
{
    // The labels are hidden one level down, among the children's children; the pictures are
    // exchanged among the direct children, and only those that are an Image.
    for (const auto& child : place.children()) {
        for (const auto& label : child->children())
            label->setVisible(false);
        if (auto* const picture = dynamic_cast<Image*>(child.get()))
            picture->setPicture(building.scenery);
    }
}

// Says from which level on the building is open, while the user hasn't reached that. It can be tapped all the
// same, and then tells more.
void showLock(const Widget& place, int unlock)
{
    // With level 12 in the table, a user of level 11 sees "12级开启", "opens at level 12"; at 12 the
    // label goes.
    const int level = global_data::unlock[unlock]["level"].integer();
    const bool isLocked = kept::userLevel() < level;
    auto& lock = place.get<Widget>("Level_BG");
    lock.setVisible(isLocked);
    lock.get<Widget>("Level").setText(text::format("%d级开启", {level}));
    // Set both ways, so that a later call takes the grey off again once the level is reached.
    setGrey(place.get<Widget>("Text"), isLocked);
}

// --- the menus

void openTasks()
{
    // The lock comes first: a locked mode costs no request.
    if (isModeUnLock(unlock_ids::missions) && Actions::TaskInfoReq())
        addLayerWithoutGuide("task_layer");
}

void openAchievements()
{
    if (isModeUnLock(unlock_ids::achievements) && Actions::AchievementInfoReq())
        addLayerWithoutGuide("achievement_layer");
}

// `name` is for the tutorial, `key` for the layout. The two needn't resemble each other: the bag
// is "Players_0".
struct MenuKey {
    std::string_view name, key;
    void (*open)();
};
constexpr MenuKey menuKeys[]{
    {"missionButton", "Mission", openTasks},
    {"achievementButton", "Achievement", openAchievements},
    {"playerCenterButton", "Players", [] { tranforScene(scene_mode::player_cover); }},
    {"generalsButton", "Military", sceneMainMenu::openSkills},
    {"equipButton", "Equipment", sceneMainMenu::openEquip},
    {"bagButton", "Players_0", sceneMainMenu::openBag},
};

}

void TownControls::add(std::string_view name, Widget& control)
{
    // Neither the text of the name nor the control is copied, so both have to outlive this map.
    // The names from the tables below do, being literals.
    controls[name] = &control;
    GuideManager::offer("MainScene." + std::string(name), control);
}

void openBuildings(const Node& layout, TownMap& map, TownControls& controls)
{
    for (const Building& building : buildings) {
        auto& place = layout.get<Widget>(building.place);
        // Registered before the question whether it is offered, so that scenery, too, can be found
        // by its name.
        controls.add(building.name, place);
        if (!Global_Config::isOffered(building.unlock)) {
            becomeScenery(building, place);
            // Scenery never reaches the map: it takes no taps and doesn't pulse.
            continue;
        }
        map.add({.place = &place,
            .open =
                [&building] {
                    // The lock is asked at the tap, not now, so a level gained in the meantime
                    // counts at once.
                    if (building.unlock == always || isModeUnLock(building.unlock))
                        building.open();
                },
            .pulsing = place.findNode("Node_Light"),
            .opensAtOnce = building.opensAtOnce});
    }
    showLocks(layout);
}

void showLocks(const Node& layout)
{
    // Scenery is passed over, or its lock label would be switched on again.
    for (const Building& building : buildings)
        if (Global_Config::isOffered(building.unlock))
            showLock(layout.get<Widget>(building.place), building.unlock);
}

void openBuilding(std::string_view name)
{
    // Calls the opener directly, past the lock that the tap handler asks. The name has to be one
    // from the table.
    std::ranges::find(buildings, name, &Building::name)->open();
}

void openMenus(const Node& layout, TownControls& controls)
{
    for (const MenuKey& each : menuKeys) {
        auto& key = layout.get<Widget>(each.key);
        controls.add(each.name, key);
        key.onTap(each.open);
    }
    setAvailable(layout.get<Widget>("Military_Skills"), false);
}
