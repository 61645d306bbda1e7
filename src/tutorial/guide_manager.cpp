/*
 * Holds the user's place in the tutorial as one shared State, and moves it from section to
 * section. A screen enters the next section through isGuide, which first notes the state and the
 * screens on the stage; rewindGuide uses that note to let a remade screen begin the same section
 * again. Whether the tutorial is on depends on guideStep against guideCount alone.
 */
#include "tutorial/guide_manager.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "engine/stage/stage.h"
#include "foundation/device/native.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_rows.h"
#include "tutorial/level_news.h"
#include "tutorial/new_guide_manager.h"

namespace {

using GuideManager::mode;
using GuideManager::state;

// A chapter added to mode needs its marker here, or isGuide() would report a running section
// between chapters.
constexpr mode endMarkers[]{mode::first_finish, mode::second_finish, mode::third_finish, mode::forth_finish,
    mode::fifth_end, mode::sixth_finish, mode::seven_finish, mode::eight_finish, mode::night_finish,
    mode::tenth_finish, mode::finish};

bool isOn()
{
    return state().guideStep < state().guideCount;
}

// How the present section has begun.
struct Beginning {
    GuideManager::State before;
    std::vector<std::weak_ptr<Node>> screens; // that were there
};

Beginning& beginning()
{
    static Beginning& beginning = *new Beginning;
    return beginning;
}

void noteBeginning()
{
    beginning() = {state(), {}};
    if (const auto scene = stage::runningScene()) {
        beginning().screens.assign(scene->children().begin(), scene->children().end());
        beginning().screens.push_back(scene);
    }
}

bool hasBegunOn(const Node& screen)
{
    return int(beginning().before.modeSection) + 1 == int(state().modeSection)
        && std::ranges::any_of(
            beginning().screens, [&](const auto& each) { return each.lock().get() == &screen; });
}

}

namespace GuideManager {

State& state()
{
    static State& state = *new State;
    return state;
}

void reset()
{
    state() = {};
    // After the fresh State, which sets guideCount back to 100000.
    if (cTools::isDebugVersion())
        switchOff();
    NewGuideManager::newGuideId().clear();
    LevelNews::forget();
}

void switchOff()
{
    state().guideCount = 0;
}

Hooks& hooks()
{
    static Hooks& hooks = *new Hooks;
    return hooks;
}

bool isGuide(mode next)
{
    // Sections open one by one: from first_finish (99) just second_begin (100) is accepted.
    if (int(next) != int(state().modeSection) + 1)
        return false;
    // Before gotoGuide, which overwrites the state to be noted.
    noteBeginning();
    gotoGuide(next); // also while the tutorial is off
    return isOn();
}

bool isGuide()
{
    return std::ranges::find(endMarkers, state().modeSection) == std::end(endMarkers) && isOn();
}

bool isSection(mode section)
{
    return state().modeSection == section && isOn();
}

bool isScript()
{
    return state().guideID <= guideRows(int(state().modeSection)).steps;
}

std::function<void()> rewindGuide(const Node& screen)
{
    const auto hand = state().guideLayer.lock();
    if (!hand || !hasBegunOn(screen))
        return [] {};
    const State now = std::exchange(state(), beginning().before);
    // The noted state knows at best an older overlay; without this, removeGuide and the function
    // below would miss the present one.
    state().guideLayer = hand;
    return [hand, now] {
        // A new overlay means that the screen has begun the section again, so its state stands.
        if (state().guideLayer.lock() == hand)
            state() = now;
    };
}

void gotoGuide(mode section)
{
    state().modeSection = section;
    state().guideStep = 1;
    state().guideID = 1;
}

void saveProgress(mode section)
{
    Actions::UserGuideUpdateReq(int(section));
}

void guideFinish(mode section)
{
    removeGuide();
    saveProgress(section);
    state().modeSection = section;
}

}
