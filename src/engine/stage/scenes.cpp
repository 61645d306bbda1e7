// The stack of scenes, and how one gives way to another.
#include <algorithm>
#include <deque>
#include <optional>
#include <utility>

#include "core/log.h"
#include "engine/pictures/painter.h"
#include "engine/stage/stage.h"
#include "engine/stage/stage_parts.h"

namespace {

using ScenePtr = std::shared_ptr<Scene>;
using Stack = std::vector<ScenePtr>; // the last one is on top

// Holds the whole stack as it shall be, not the step to it: pushing B on A asks for A, B.
// `carryOut` finds what has gone by comparing it with the present stack.
struct Change {
    Stack after;
    double fadeSeconds;
};

struct Fade {
    ScenePtr outgoing; // none before the first scene
    Stack dropped;     // what is on the stack no longer
    double length;
    double passed = 0;
};

// Requests edit `planned` at once and queue a copy of it; `stack` follows when the frame carries
// the change out. During a fade the incoming scene is already on top of `stack`, and the outgoing
// one is held by `fade`.
struct State {
    Stack stack;
    Stack planned; // after all changes asked for so far
    std::deque<Change> changes;
    std::optional<Fade> fade;
    std::shared_ptr<Node> notification;
};

int liveScenes = 0;

State& state()
{
    // Never destroyed, so no scene is torn down among the static objects at program end;
    // `closeAll` empties it instead.
    static State& state = *new State;
    return state;
}

bool has(const Stack& stack, const ScenePtr& scene)
{
    return std::ranges::find(stack, scene) != stack.end();
}

void cleanUp(const Stack& scenes)
{
    for (const ScenePtr& scene : scenes) {
        StageAccess::cleanUp(*scene);
        stage::keepUntilFrameEnds(scene);
    }
}

// A fade that was cut short leaves its incoming scene without its last event.
void endFade(bool cutShort)
{
    // Needs a running fade. It is taken out of the state first, so handlers called below no longer
    // see one, while this copy keeps its scenes alive.
    const Fade fade = *std::exchange(state().fade, {});
    const ScenePtr incoming = state().stack.back();
    if (fade.outgoing)
        StageAccess::exit(*fade.outgoing);
    if (!cutShort)
        StageAccess::finishTransition(*incoming);
    // A scene that was merely covered by a push isn't among these: it has left the stage but keeps
    // its timers and actions for its return.
    cleanUp(fade.dropped);
    stage::invalidate();
}

void carryOut(const Change& change)
{
    const ScenePtr incoming = change.after.back();
    const ScenePtr outgoing = state().stack.empty() ? nullptr : state().stack.back();
    // The present top is the running fade's incoming scene. If it stays on top, its fade counts as
    // finished, otherwise as cut short.
    if (state().fade)
        endFade(incoming != outgoing);
    Stack dropped;
    for (const ScenePtr& scene : state().stack)
        if (!has(change.after, scene))
            dropped.push_back(scene);
    // Only scenes beneath the top go, as when X, A becomes A. They left the stage when they were
    // covered, so clean-up is enough.
    if (incoming == outgoing) {
        state().stack = change.after;
        cleanUp(dropped);
        return;
    }

    touches::cancelAll();
    StageAccess::enter(*incoming); // its handlers may block; until they return the outgoing scene is shown
    state().stack = change.after;
    state().fade = Fade{outgoing, dropped, change.fadeSeconds};
    // A change without a fade takes the same path and ends at once. So a fade that lasts has an
    // outgoing scene and a length above zero, which `paintFade` relies on.
    if (!outgoing || change.fadeSeconds <= 0)
        endFade(false);
}

void ask(double fadeSeconds)
{
    state().changes.push_back({state().planned, fadeSeconds});
}

// The old picture goes to black, then the new one comes from black.
void paintFade(const Fade& fade, Painter& painter)
{
    const double progress = std::min(fade.passed / fade.length, 1.0);
    const bool first = progress < 0.5;
    painting::paint(first ? *fade.outgoing : *state().stack.back(), painter, {});
    // With a length of 1 s, the old scene is half dark at 0.25 s, all is black at 0.5 s, and the
    // new scene is half dark at 0.75 s.
    const double darkness = first ? progress * 2 : 2 - progress * 2;
    painter.setLook({});
    painter.fill(Rect{{}, stage::visibleSize()}.corners(), {0, 0, 0}, int(darkness * 255));
}

}

Scene::Scene(std::string_view name)
{
    ++liveScenes;
    setName(name);
    setAnchor({0, 0});
    setSize(stage::visibleSize());
}

Scene::~Scene()
{
    --liveScenes;
}

Layer::Layer()
{
    setAnchor({0, 0});
    setSize(stage::visibleSize());
}

namespace stage {

void replace(std::shared_ptr<Scene> scene, double fadeSeconds)
{
    // Edits the plan directly instead of calling `pop`, so only one change is queued: A, B becomes
    // A, C. With nothing planned it is a plain push.
    if (!state().planned.empty())
        state().planned.pop_back();
    push(std::move(scene), fadeSeconds);
}

void replaceAll(std::shared_ptr<Scene> scene, double fadeSeconds)
{
    state().planned.clear();
    push(std::move(scene), fadeSeconds);
}

void push(std::shared_ptr<Scene> scene, double fadeSeconds)
{
    state().planned.push_back(std::move(scene));
    ask(fadeSeconds);
}

bool pop(double fadeSeconds)
{
    // The last scene stays, so every queued stack has a top for `carryOut`.
    if (state().planned.size() < 2)
        return false;
    state().planned.pop_back();
    ask(fadeSeconds);
    return true;
}

std::shared_ptr<Scene> runningScene()
{
    // Answers from the plan: a scene just pushed is named here before it has entered.
    return state().planned.empty() ? nullptr : state().planned.back();
}

int depth()
{
    return int(state().planned.size());
}

bool fading()
{
    return state().fade.has_value();
}

Node& notificationNode()
{
    if (!state().notification) {
        state().notification = std::make_shared<Layer>();
        // It belongs to no scene, so it must be entered by hand; it stays on stage through all
        // scene changes until `closeAll`.
        StageAccess::enter(*state().notification);
    }
    return *state().notification;
}

}

namespace scenes {

void carryOut(double step)
{
    // While changes wait, the fade needn't advance, as the first of them ends it.
    if (state().fade && state().changes.empty()) {
        state().fade->passed += step;
        stage::invalidate();
        if (state().fade->passed >= state().fade->length - timeTolerance)
            endFade(false);
    }
    // What the scenes' own handlers ask for comes in the next frame.
    for (std::size_t left = state().changes.size(); left > 0; --left) {
        // Taken off the queue before it is carried out, since handlers may append to the queue
        // meanwhile.
        const Change change = std::move(state().changes.front());
        state().changes.pop_front();
        ::carryOut(change);
    }
}

void paint(Painter& painter)
{
    if (state().fade)
        paintFade(*state().fade, painter);
    else if (!state().stack.empty())
        painting::paint(*state().stack.back(), painter, {});
    if (state().notification)
        painting::paint(*state().notification, painter, {});
}

bool changing()
{
    return state().fade || !state().changes.empty();
}

std::vector<Node*> touchRoots()
{
    std::vector<Node*> roots;
    if (state().notification)
        roots.push_back(state().notification.get());
    if (!state().stack.empty())
        roots.push_back(state().stack.back().get());
    return roots;
}

bool isLeaving(const Node& node)
{
    const auto holds = [&](const ScenePtr& scene) { return scene && StageAccess::isWithin(node, *scene); };
    if (state().fade && holds(state().fade->outgoing))
        return true;
    // The top scene also counts as leaving once a waiting change drops it, before any fade has
    // begun.
    return !state().stack.empty() && !has(state().planned, state().stack.back())
        && holds(state().stack.back());
}

void closeAll()
{
    state().changes.clear();
    if (state().fade)
        endFade(true);
    if (!state().stack.empty())
        StageAccess::exit(*state().stack.back());
    cleanUp(state().stack);
    if (state().notification) {
        StageAccess::exit(*state().notification);
        StageAccess::cleanUp(*state().notification);
    }
    // The state is empty before the old scenes are let go at the end of this function, so
    // destructors that ask for it find no scenes.
    const State last = std::exchange(state(), {});
}

int count()
{
    return liveScenes;
}

}
