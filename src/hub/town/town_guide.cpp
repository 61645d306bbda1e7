/*
 * Plays the tutorial's part in the town from a table that pairs a section with what is shown for
 * it. On entering, map and menus are first put where they are needed, then the first row that
 * matches is played and the search ends. A row tells the script's next line, points at a control
 * or plays an unlocking clip; after such a clip the script goes on when its end comes in through
 * hear. Controls are looked up by name when a step runs, so they have to be registered before
 * that.
 */
#include "hub/town/town_guide.h"

#include <utility>

#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "hub/town/town_memory.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"
#include "tutorial/guide_overlay.h"

namespace {

using GuideManager::mode;

constexpr int lastNewcomerLevel = 3;
constexpr std::string_view unlocked = "gongnengjihuo"; // the clip that plays while something opens

// The section's next row. False when it has none.
bool tell()
{
    // The result lets a step do something else once the script has no row left, such as pointing
    // at a building.
    if (!GuideManager::isScript())
        return false;
    GuideManager::guideScript();
    return true;
}

// What lies before the section that has just begun is done.
void saveProgress()
{
    // Goes by the order of the modes' values: while the section with value 7 runs, 6 is what gets
    // saved. A mode put in between would change what is recorded.
    GuideManager::saveProgress(mode(int(GuideManager::state().modeSection) - 1));
}

void showFirstPlayer()
{
    GuideManager::guideAnimation();
    // The script goes on from the animation's callback, not right after the call, so the text
    // waits for the card.
    IconManager::drawCardAni(
        global_data::select_star[cUserData::user().jrv_team_id]["first_player_id1"], [] { tell(); });
}

}

// The order matters where two rows could match, as enter stops at the first one.
const TownGuide::Step TownGuide::steps[]{
    {mode::scout, [](TownGuide&) { showFirstPlayer(); }},
    {mode::scout_ten,
        [](TownGuide& town) {
            // The building is pointed at when there is nothing left to tell; otherwise the
            // script's row comes alone.
            if (!tell())
                town.point("scoutButton");
        },
        true},
    {mode::battle_end,
        [](TownGuide& town) {
            if (!tell())
                town.saveAndPoint("teamButton");
        }},
    {mode::pve_jrv, [](TownGuide& town) { town.saveAndPoint("pveButton"); }},
    {mode::add_exp, [](TownGuide&) { GuideManager::guideFinish(); }},
    {mode::enter_pve, [](TownGuide& town) { town.saveAndPoint("pveButton"); }},

    {mode::equip, [](TownGuide&) { tell(); }},
    {mode::achievement, [](TownGuide&) { tell(); }},
    {mode::achievement_finish, [](TownGuide& town) { town.point("pveButton"); }},
    {mode::signed_, [](TownGuide& town) { town.unlock("signButton"); }},
    {mode::strength, [](TownGuide& town) { town.saveAndPoint("equipButton"); }},
    {mode::recruit, [](TownGuide&) { tell(); }},
    {mode::gift, [](TownGuide&) { tell(); }},
    {mode::add_power, [](TownGuide& town) { town.point("playerCenterButton"); }},
    {mode::sanguo, [](TownGuide& town) { town.unlock("sanguoButton"); }},
    {mode::player_skill, [](TownGuide&) { GuideManager::guideScript(); }},
    {mode::daily_task, [](TownGuide& town) { town.point("missionButton"); }},
    {mode::power_up,
        [](TownGuide& town) {
            // The map has to move first, because unlock measures where the control is on the
            // screen at that moment.
            town.showRightEnd();
            town.unlock("powerupButton");
        }},
    {mode::shop,
        [](TownGuide& town) {
            // Brings the shop's right edge to the right edge of the view, unless the map ends
            // before that. The menus go in before the shop is pointed at.
            town.map.keep(town.map.endAt(town.controls["storeButton"]));
            town.menus.show(false);
            town.point("storeButton");
        }},
    {mode::tactics, [](TownGuide& town) { town.saveAndPoint("playerCenterButton"); }},
    {mode::power_pvp,
        [](TownGuide& town) {
            town.showRightEnd();
            town.saveAndPoint("powerupButton");
        }},
    {mode::pvp,
        [](TownGuide& town) {
            town.menus.show(false);
            GuideManager::guideScript();
        }},
    {mode::hero_train,
        [](TownGuide& town) {
            const double left = town.controls["trainButton"].position().x;
            // Puts the button's position in the middle of the view: with a view 1136 wide and the
            // button at 900, the offset is 568 - 900 = -332, and 900 - 332 = 568. Near the map's
            // ends the clamping in show wins.
            town.map.keep(stage::visibleSize().width / 2 - left);
            GuideManager::guideScript();
        }},
    {mode::backToBack,
        [](TownGuide& town) {
            const Widget& stadium = town.controls["pveButton"];
            // Leaves one button's width to the left of the stadium's position: 300 wide and at
            // 500, it gives -200, so that it stands at 300.
            town.map.keep(stadium.size().width - stadium.position().x);
            GuideManager::guideScript();
        }},
};

TownGuide::TownGuide(TownMap& ownMap, TownMenus& ownMenus, const TownControls& ownControls)
    : map(ownMap)
    , menus(ownMenus)
    , controls(ownControls)
{
}

// What the tutorial points at has to be in view, wherever the user has left map and menus.
void TownGuide::enter()
{
    const bool isOn = GuideManager::isGuide();
    // In the tutorial the menus are out whatever the user has chosen; his choice in townMemory is
    // not touched and holds again afterwards.
    menus.show(isOn || townMemory().isButtonScroll);
    // The tutorial starts at the left end by show, not keep, so the offset the user has left is
    // not overwritten. Without the tutorial, exchange reads the quiz shop's flag and clears it in
    // one go: it skips the steps for a single visit.
    if (isOn)
        map.show(0);
    else if (std::exchange(sceneShop::isEnterQuizShop(), false))
        return;
    // One step at most is played per visit, even if a later row would match as well.
    for (const Step& step : steps)
        if (step.isRunning ? GuideManager::isSection(step.section) : GuideManager::isGuide(step.section))
            return step.show(*this);
}

void TownGuide::hear(std::string_view event, const Value& data)
{
    // The end of an animation counts only if it is the unlocking clip; other clips end without
    // moving the script.
    if (event == "closeLayer" && GuideManager::isSection(mode::achievement_finish))
        point("pveButton");
    else if (event == "animation" && data["type"] == Value("end") && data["animation"] == Value(unlocked))
        tell();
}

void TownGuide::helpNewcomer()
{
    // This is called at every refresh, so hasHelped keeps a second hand from being laid over the
    // first. It lasts as long as this town does.
    if (hasHelped || GuideManager::isGuide() || kept::userLevel() > lastNewcomerLevel)
        return;
    hasHelped = true;
    inMiddle(controls["pveButton"], cFX::createTutorialHandNew());
}

void TownGuide::point(std::string_view control) const
{
    GuideManager::guideMainScene(controls[control]);
}

void TownGuide::saveAndPoint(std::string_view control) const
{
    saveProgress();
    point(control);
}

// The script goes on when the animation has ended.
void TownGuide::unlock(std::string_view control) const
{
    // The effects are added to the running scene and not to the control, so its middle is taken on
    // the screen. They do not follow the control if it moves later.
    const Vec2 middle = onScreen(controls[control]).centre();
    GuideManager::guideAnimation();
    for (const EffectPtr& effect : cFX::createUnlockMode()) {
        effect->setPosition(middle);
        stage::runningScene()->add(effect);
    }
}

void TownGuide::showRightEnd()
{
    // Closes the menus for now without changing what the user has chosen, but the map's offset is
    // kept for later visits.
    menus.show(false);
    map.keep(map.end());
}
