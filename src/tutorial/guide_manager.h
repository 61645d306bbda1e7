// The first-run tutorial: how far the user has got in it, and what it lays over the screens. A screen that
// takes part asks whether a section begins with it, and points at what is to be tapped:
//
//     if (GuideManager::isGuide(GuideManager::mode::pve_jrv))
//         GuideManager::guideMainScene(stadium);
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/value.h"
#include "engine/stage/node.h"

namespace GuideManager {

// The sections in their order. A chapter begins at a full hundred and ends at a marker.
enum class mode {
    begin, // the demo match, before the user has a name
    create,
    scout,
    scount_begin,
    scout_ten,
    scout_finish,
    pve_jrv,
    change_player,
    change_other,
    change_third,
    jrv_battle,
    battle_end,
    add_exp, // whoever gets here has seen it all: the chapters below are not opened any more
    exp_begin,
    exp_other,
    exp_end,
    enter_pve,
    change_forth,
    change_fifth,
    enter_battle,
    first_finish = 99,

    second_begin,
    equip,
    equip_finish,
    achievement,
    achievement_finish,
    enter_battle_again,
    second_finish = 199,

    third_begin,
    signed_, // "signed" is taken in C++
    sign_finish,
    strength,
    strength_begin,
    strength_finish,
    third_finish = 299,

    forth_begin,
    gift,
    gift_finish,
    recruit,
    add_power,
    power,
    forth_finish = 399,

    fifth_begin,
    sanguo,
    sanguo_battle,
    sanguo_end,
    player_skill,
    skill,
    skill_end,
    daily_task,
    sanguo_again,
    fifth_end = 499,

    sixth_begin,
    power_up,
    get_power,
    power_finish,
    shop,
    sixth_finish = 599,

    seven_begin,
    pvp,
    pvp_enter,
    honor,
    seven_finish = 699,

    eight_begin,
    power_pvp,
    power_pvp_finish,
    eight_finish = 799,

    night_begin,
    tactics,
    tactics_other,
    tactics_finish,
    night_finish = 899,

    tenth_begin = 1000,
    hero_train,
    tenth_finish = 1099,

    eleventh_begin = 1200,
    backToBack,
    back_rule,
    finish = 1299 // of the whole tutorial
};

// --- where the user is
bool isGuide(mode next);      // enters that section if it is the next one and the tutorial is on
bool isGuide();               // a section is running: screens lock what would lead away from it
bool isSection(mode section); // this one is
bool isScript();              // the section has a row left for guideScript()
void gotoGuide(mode section); // from its first row
// A screen that takes part is made anew, and may begin again the section that has begun on it. What this
// answers is called when that screen is there: if it hasn't pointed at anything, the section goes on as
// before.
std::function<void()> rewindGuide(const Node& screen);
void saveProgress(mode section);               // the next login goes on behind it
void guideFinish(mode section = mode::finish); // the same for this run too, whatever the server says

// --- what lies over the running scene. There is one such thing at a time: a new one takes the old one's
// place.
void guideMainScene(const Node& target);    // all but the target is dark and out of reach, and a hand taps it
void guideMainScene(const Rect& target);    // on the screen
void guideMainScene(std::string_view name); // under which a screen offers it
void guideChangeScene(const Node& target);  // the same with a hand that drags it
void guideChangeScene(const Rect& target);
// The hand goes towards the goal; once the user drags the card there, it arrives from where that was.
void guideChangeScene(const Node& target, const Node& goal);
void guideDrop(const Node& goal, const Node& dragged);
void guideAnimation();                   // takes all touches while something plays
void guideScript();                      // the section's next row, mostly somebody who says something
void guideDialog(std::string_view text); // said once, by the assistant
bool isStory(const Value& id);           // there is one, to be told from its beginning
void guideStory(const Value& id);
void removeGuide();

// --- what the scripts of the tables `guide` and `story` reach by name, for as long as it is on the stage. Of
// several things with one name the latest counts.
//
//     GuideManager::offer("MainScene.scoutButton", scoutButton);
//     GuideManager::offer("choose_team_layer.createTeam", *this, [this] { createTeam(); });
void offer(std::string_view name, Node& control);
void offer(std::string_view name, Node& screen, std::function<void()> call);

struct State {
    mode modeSection = mode::begin;
    int guideStep = 1;       // hints and commands so far in this section
    int guideID = 1;         // the section's next row
    int guideCount = 100000; // the tutorial is on while there were fewer steps; 0 switches it off
    int storyStep = 1;
    int animationCount = 2; // which animation the next row of that kind plays
    std::weak_ptr<Node> guideLayer = {};
};
State& state();
void reset();     // for another user, who may have seen nothing yet
void switchOff(); // until then it leaves the user alone

// What folders above this one do for it; each is set once, when the game starts.
struct Hooks {
    std::function<void()> openDemoMatch = [] {}; // the first that a new user sees of the game
    std::function<void()> turnEventRead = [] {}; // what guideDialog said during a match has been read
};
Hooks& hooks();

}
