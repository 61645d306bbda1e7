// What comes from the window: the finger, keys and typed text, delivered at the start of each frame.
#include <SDL.h>

#include <optional>
#include <set>
#include <utility>

#include "core/log.h"
#include "engine/stage.h"
#include "engine/stage_parts.h"

namespace {

// Window events and injected ones both take this form, so delivery treats them alike. Which fields
// count depends on the kind: point for touches, key and repeats for keys, text for typed and
// composing.
struct Event {
    enum class Kind { touchBegan, touchMoved, touchEnded, keyDown, keyUp, typed, composing } kind;
    Vec2 point;
    int key = 0;
    std::string text = {};
    bool repeats = false; // a key that has been held down
    bool duringWait = false;
};
using Kind = Event::Kind;

struct State {
    // What the stage functions inject waits in the first list until collect() moves it to the
    // second, which deliver() empties.
    std::vector<Event> injected, queue;
    bool touching = false;     // false while a dropped touch lasts, too
    std::set<int> droppedKeys; // whose release is dropped as well
    TextTarget* target = nullptr;
    std::string composed; // what the input method has so far
    std::function<void(int, bool)> keyHook;
};

State& state()
{
    // Not destroyed at exit, so that a text target that dies late still finds it.
    static State& state = *new State;
    return state;
}

// Gives nothing for what needs no delivery. Quitting and window changes take effect here at once,
// even when they are collected during a wait.
std::optional<Event> translated(const SDL_Event& event)
{
    const auto touch = [](Kind kind, int x, int y) {
        return Event{kind, stage::fromWindow({double(x), double(y)})};
    };
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT)
            return {};
        return touch(event.type == SDL_MOUSEBUTTONDOWN ? Kind::touchBegan : Kind::touchEnded, event.button.x,
            event.button.y);
    case SDL_MOUSEMOTION:
        return touch(Kind::touchMoved, event.motion.x, event.motion.y);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return Event{event.type == SDL_KEYDOWN ? Kind::keyDown : Kind::keyUp, {}, event.key.keysym.sym, {},
            event.key.repeat != 0};
    case SDL_TEXTINPUT:
        return Event{Kind::typed, {}, 0, event.text.text};
    case SDL_TEXTEDITING:
        return Event{Kind::composing, {}, 0, event.edit.text};
    case SDL_TEXTEDITING_EXT: {
        Event composing{Kind::composing, {}, 0, event.editExt.text};
        // SDL leaves this text for the receiver to free; the event above holds its own copy by
        // then.
        SDL_free(event.editExt.text);
        return composing;
    }
    case SDL_QUIT:
        stage::quit();
        return {};
    case SDL_WINDOWEVENT:
        stage::invalidate();
        return {};
    default:
        return {};
    }
}

void enqueue(Event event, bool waiting)
{
    // Only neighbouring moves are merged below, which keeps the order around a press: began, moved
    // to 10, moved to 20, ended becomes began, moved to 20, ended.
    event.duringWait = waiting;
    auto& queue = state().queue;
    // A fast mouse moves many times a frame; only the last place counts.
    if (event.kind == Kind::touchMoved && !queue.empty() && queue.back().kind == Kind::touchMoved)
        queue.back() = std::move(event);
    else
        queue.push_back(std::move(event));
}

// --- typing

void showTextArea()
{
    const Rect area = state().target->textArea();
    const Vec2 upperLeft = stage::toWindow({area.left(), area.top()});
    // The difference of two converted corners is the size in window units, whatever the scale.
    const Vec2 way = stage::toWindow({area.right(), area.bottom()}) - upperLeft;
    const SDL_Rect place{int(upperLeft.x), int(upperLeft.y), int(way.x), int(way.y)};
    SDL_SetTextInputRect(&place);
}

void loseFocus()
{
    TextTarget* const target = state().target;
    if (!target)
        return;
    // Unfinished input isn't lost: the preview is cleared, then the same text arrives as typed.
    // Emptying the composed text first keeps a handler that ends the focus itself from delivering
    // it twice.
    if (const std::string unfinished = std::exchange(state().composed, {}); !unfinished.empty())
        errors::guard("typing", [&] {
            target->composing("");
            target->typed(unfinished);
        });
    if (state().target != target) // a handler has moved the focus
        return;
    // The focus is gone before focusLost() runs, so that its handler can give it to another
    // target.
    state().target = nullptr;
    SDL_StopTextInput();
    errors::guard("typing", [&] { target->focusLost(); });
}

// --- delivery

bool mayBegin(const Event& event)
{
    // Asked for beginnings only. Moves, ends and releases go through, so that what has begun can
    // also end.
    return !event.duringWait && !scenes::changing();
}

void beginTouch(const Event& event)
{
    touches::cancelAll(); // the last one should have ended by now
    state().touching
        = mayBegin(event) && Rect{stage::visibleOrigin(), stage::visibleSize()}.contains(event.point);
    if (!state().touching)
        return;
    // A touch outside the text ends typing before the touch itself is begun.
    if (state().target && !state().target->textArea().contains(event.point))
        loseFocus();
    touches::begin(event.point, scenes::touchRoots());
}

void tellKeyHook(int key, bool down)
{
    if (const auto hook = state().keyHook) // it may replace itself
        errors::guard("key", [&] { hook(key, down); });
}

void pressKey(const Event& event)
{
    if (!mayBegin(event)) {
        // A repeat isn't noted: its first press may have been told, and then the release must be
        // told too.
        if (!event.repeats)
            state().droppedKeys.insert(event.key);
        return;
    }
    // The press was dropped, so its repeats are as well, until releaseKey() forgets the key.
    if (event.repeats && state().droppedKeys.contains(event.key))
        return;
    tellKeyHook(event.key, true);
    // While something is being composed, keys belong to the input method. The hook has run by now
    // and may have moved the focus, so the target is looked up afresh.
    if (state().target && state().composed.empty())
        errors::guard("typing", [&] { state().target->keyPressed(event.key); });
}

void releaseKey(const Event& event)
{
    if (state().droppedKeys.erase(event.key) == 0)
        tellKeyHook(event.key, false);
}

void compose(const Event& event)
{
    // An empty text means that composing is over, and keys reach the target again.
    state().composed = event.text;
    if (!state().target)
        return;
    errors::guard("typing", [&] { state().target->composing(event.text); });
    // The handler may have given up the focus; if not, the input method's place follows the text,
    // which may have grown.
    if (state().target)
        showTextArea();
}

void deliverOne(const Event& event)
{
    switch (event.kind) {
    case Kind::touchBegan:
        beginTouch(event);
        break;
    case Kind::touchMoved:
        if (state().touching)
            touches::move(event.point);
        break;
    case Kind::touchEnded:
        // Cleared before the touch handlers run. The end of a dropped touch finds false here and
        // goes unheard.
        if (std::exchange(state().touching, false))
            touches::end(event.point);
        break;
    case Kind::keyDown:
        pressKey(event);
        break;
    case Kind::keyUp:
        releaseKey(event);
        break;
    case Kind::typed:
        if (state().target && mayBegin(event))
            errors::guard("typing", [&] { state().target->typed(event.text); });
        break;
    case Kind::composing:
        compose(event);
        break;
    }
}

}

// The derived part is already destroyed here, so focusLost() can't be called; unfinished input is
// discarded.
TextTarget::~TextTarget()
{
    if (state().target != this)
        return;
    state().target = nullptr;
    state().composed.clear();
    SDL_StopTextInput();
}

namespace stage {

void focusText(TextTarget& target)
{
    if (state().target == &target)
        return;
    loseFocus();
    state().target = &target;
    state().composed.clear();
    showTextArea();
    SDL_StartTextInput();
}

void endText(TextTarget& target)
{
    if (state().target == &target)
        loseFocus();
}

bool copyText(const std::string& text)
{
    return SDL_SetClipboardText(text.c_str()) == 0;
}

bool hasTextFocus(const TextTarget& target)
{
    return state().target == &target;
}

void setKeyHook(std::function<void(int key, bool down)> hook)
{
    state().keyHook = std::move(hook);
}

void touchBegan(Vec2 point)
{
    state().injected.push_back({Kind::touchBegan, point});
}

void touchMoved(Vec2 point)
{
    state().injected.push_back({Kind::touchMoved, point});
}

void touchEnded(Vec2 point)
{
    state().injected.push_back({Kind::touchEnded, point});
}

void tap(Vec2 point)
{
    // Press and release get a frame each, so that handlers and drawing see the pressed state in
    // between.
    touchBegan(point);
    frame();
    touchEnded(point);
    frame();
}

void typeText(std::string_view text)
{
    state().injected.push_back({Kind::typed, {}, 0, std::string(text)});
}

void pressKey(int key)
{
    state().injected.push_back({Kind::keyDown, {}, key});
    state().injected.push_back({Kind::keyUp, {}, key});
}

}

namespace input {

void collect(bool waiting)
{
    // Injected events come before those that the window has waiting.
    for (Event& event : std::exchange(state().injected, {}))
        enqueue(std::move(event), waiting);
    SDL_Event event;
    while (SDL_PollEvent(&event))
        if (auto own = translated(event))
            enqueue(std::move(*own), waiting);
}

void deliver()
{
    collect(false);
    // A handler may wait; what comes meanwhile is for the next frame.
    for (const Event& event : std::exchange(state().queue, {}))
        deliverOne(event);
}

void reset()
{
    state() = {};
}

}
