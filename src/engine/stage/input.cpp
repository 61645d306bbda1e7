// What comes from the window: the finger, keys and typed text, delivered at the start of each frame.
#include <SDL.h>

#include <memory>
#include <optional>
#include <set>
#include <utility>

#include "core/clock.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/stage/double_click.h"
#include "engine/stage/stage.h"
#include "engine/stage/stage_parts.h"

namespace {

// One input in stage coordinates, translated from SDL or injected by the functions of stage below.
// The initialisers in this file rely on the order of the fields, so a new one belongs at the end.
struct Event {
    enum class Kind {
        touchBegan,
        touchMoved,
        touchEnded,
        touchLost,
        wheel,
        keyDown,
        keyUp,
        typed,
        composing
    } kind;
    Vec2 point;
    int key = 0;
    std::string text = {};
    int modifiers = 0;    // of a key
    bool repeats = false; // a key that has been held down
    Vec2 notches = {};    // of the wheel, to the right and away from the user
    // Set by collect(true). Such an event can't start a touch, a key press, typing or a turn of
    // the wheel, but releases still count, so that nothing stays held down.
    bool duringWait = false;
};
using Kind = Event::Kind;

constexpr double notch = 80; // points by which the wheel moves a list

struct State {
    // What the stage functions inject waits in the first until collect() moves it to the second,
    // from which deliver() hands it out.
    std::vector<Event> injected, queue;
    bool touching = false; // false while a dropped touch lasts, too
    DoubleClick clicks;
    std::set<int> droppedKeys; // whose release is dropped as well
    // Not owned; the target's destructor takes itself out of here.
    TextTarget* target = nullptr;
    std::string composed; // what the input method has so far
    std::function<void(int, bool)> keyHook;
};

State& state()
{
    // Not destroyed at exit, so a TextTarget that dies late can still ask for it in its
    // destructor.
    static State& state = *new State;
    return state;
}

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
    case SDL_MOUSEWHEEL: {
        Event wheel = touch(Kind::wheel, event.wheel.mouseX, event.wheel.mouseY);
        wheel.notches = {event.wheel.preciseX, event.wheel.preciseY};
        return wheel;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return Event{event.type == SDL_KEYDOWN ? Kind::keyDown : Kind::keyUp, {}, event.key.keysym.sym, {},
            event.key.keysym.mod, event.key.repeat != 0};
    case SDL_TEXTINPUT:
    // Read through the same member of the union, so whoever pushes a user event must fill in its
    // text.
    case SDL_USEREVENT: // one that has come without an input method
        return Event{Kind::typed, {}, 0, event.text.text};
    case SDL_TEXTEDITING:
        return Event{Kind::composing, {}, 0, event.edit.text};
    case SDL_TEXTEDITING_EXT: {
        Event composing{Kind::composing, {}, 0, event.editExt.text};
        // SDL leaves this string to the receiver, who frees it once it has been copied.
        SDL_free(event.editExt.text);
        return composing;
    }
    case SDL_QUIT:
        // Takes effect at once, without waiting in the queue.
        stage::quit();
        return {};
    case SDL_WINDOWEVENT:
        stage::invalidate();
        // During a touch only when another window has taken the pointer, and will hear where it ends.
        if (event.window.event == SDL_WINDOWEVENT_LEAVE)
            return Event{Kind::touchLost, {}};
        return {};
    default:
        return {};
    }
}

// Only neighbouring moves are merged, so none slips past a press or release: began, moved, moved,
// ended becomes began, moved, ended.
void enqueue(Event event, bool waiting)
{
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
    // Needs a target. Both corners are converted and then subtracted, because toWindow() maps
    // points and not sizes.
    const Rect area = state().target->textArea();
    const Vec2 upperLeft = stage::toWindow({area.left(), area.top()});
    const Vec2 way = stage::toWindow({area.right(), area.bottom()}) - upperLeft;
    const SDL_Rect place{int(upperLeft.x), int(upperLeft.y), int(way.x), int(way.y)};
    SDL_SetTextInputRect(&place);
}

void loseFocus()
{
    TextTarget* const target = state().target;
    if (!target)
        return;
    // What the input method had begun is kept as typed text. It is taken out of the state first,
    // so that a handler that ends the typing itself doesn't have it typed twice.
    if (const std::string unfinished = std::exchange(state().composed, {}); !unfinished.empty())
        errors::guard("typing", [&] {
            target->composing("");
            target->typed(unfinished);
        });
    // From here on the old target may be gone too, so it isn't touched any more.
    if (state().target != target) // a handler has moved the focus
        return;
    // Cleared before focusLost(), whose handler may then set a new focus without coming back here
    // for the old one.
    state().target = nullptr;
    input::stopTyping();
    errors::guard("typing", [&] { target->focusLost(); });
}

// --- delivery

bool mayBegin(const Event& event)
{
    return !event.duringWait && !scenes::changing();
}

bool isInPicture(Vec2 point)
{
    return Rect{stage::visibleOrigin(), stage::visibleSize()}.contains(point);
}

void beginTouch(const Event& event)
{
    touches::cancelAll(); // the last one should have ended by now
    // The order matters: press() remembers where the click fell, so it is asked only about touches
    // that may begin. If it refuses, the moves that follow are ignored.
    state().touching = mayBegin(event) && isInPicture(event.point) && state().clicks.press(event.point);
    if (!state().touching)
        return;
    // Done before the touch begins, so that what is pressed finds the text already complete.
    if (state().target && !state().target->textArea().contains(event.point))
        loseFocus();
    touches::begin(event.point);
}

void turnWheel(const Event& event)
{
    // A turn during a touch is ignored. One notch away from the user, (0, 1), moves by (0, -80)
    // points.
    if (!state().touching && mayBegin(event) && isInPicture(event.point))
        touches::turnWheel(event.point, event.notches * -notch);
}

void tellKeyHook(int key, bool down)
{
    if (const auto hook = state().keyHook) // it may replace itself
        errors::guard("key", [&] { hook(key, down); });
}

bool asksToPaste(const Event& event)
{
    // Both masks cover the left and the right key, so either will do.
    return (event.key == SDLK_v && (event.modifiers & KMOD_CTRL) != 0)
        || (event.key == SDLK_INSERT && (event.modifiers & KMOD_SHIFT) != 0);
}

// Other programs may have left there what is no text.
std::string clipboard()
{
    const std::unique_ptr<char, decltype(&SDL_free)> held(SDL_GetClipboardText(), SDL_free);
    const std::string_view copied = held ? held.get() : "";
    return std::string(copied.substr(0, text::soundBytes(copied)));
}

// Enter may have led on to another box, for which it isn't meant.
bool isHeldEnter(const Event& event)
{
    return event.repeats && (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER);
}

void pressKey(const Event& event)
{
    if (!mayBegin(event)) {
        // Only the first press is noted. If a key went down before the wait and merely repeats
        // during it, the hook has heard of the press and must hear of the release as well.
        if (!event.repeats)
            state().droppedKeys.insert(event.key);
        return;
    }
    // The press was dropped, so its repeats are dropped even when the wait is over, until the key
    // is released.
    if (event.repeats && state().droppedKeys.contains(event.key))
        return;
    tellKeyHook(event.key, true);
    // Asked after the hook, which may have moved the focus. While a composition is unfinished,
    // keys belong to the input method.
    if (!state().target || !state().composed.empty() || isHeldEnter(event))
        return;
    errors::guard("typing", [&] {
        if (asksToPaste(event))
            state().target->pasted(clipboard());
        else
            state().target->keyPressed(event.key, (event.modifiers & KMOD_SHIFT) != 0);
    });
}

void releaseKey(const Event& event)
{
    // Erasing tells whether the press was dropped: 1 means that the hook heard nothing of it and
    // hears nothing now. There is no mayBegin() here, so a key can be released during a change of
    // scenes.
    if (state().droppedKeys.erase(event.key) == 0)
        tellKeyHook(event.key, false);
}

void compose(const Event& event)
{
    state().composed = event.text;
    if (!state().target)
        return;
    errors::guard("typing", [&] { state().target->composing(event.text); });
    // The handler may have ended the typing, and showTextArea() needs a target.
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
        state().touching = false;
        // After a touch that press() refused, this is false and there is nothing left to end. A
        // click in vain on the same thing could be held and moved, but is cancelled here instead
        // of clicking.
        if (state().clicks.lift(event.point))
            touches::end(event.point);
        else
            touches::cancelAll();
        break;
    case Kind::touchLost:
        // The pointer also leaves the window with no button down; then there is nothing to cancel.
        if (std::exchange(state().touching, false))
            touches::cancelAll();
        break;
    case Kind::wheel:
        turnWheel(event);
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

TextTarget::~TextTarget()
{
    // Unlike loseFocus(), this calls nothing on the target: the part of the derived class has been
    // destroyed by now.
    if (state().target != this)
        return;
    state().target = nullptr;
    state().composed.clear();
    input::stopTyping();
}

namespace stage {

void focusText(TextTarget& target)
{
    // Asking again for the focus one has leaves an unfinished composition alone.
    if (state().target == &target)
        return;
    loseFocus();
    // Set before showTextArea(), which reads the area from it, and after loseFocus(), which must
    // still see the old one.
    state().target = &target;
    state().composed.clear();
    showTextArea();
    input::startTyping(target.secret());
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

void ignoreDoubleClick()
{
    // Belongs in the handler of a click. lift() clears the mark before touches::end() runs, so a
    // mark set by that handler lasts until the next click of its own.
    state().clicks.ignoreRest();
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
    // Forgets the clicks before, so that taps in quick succession aren't taken for a double click.
    state().clicks = {};
    touchBegan(point);
    frame();
    touchEnded(point);
    frame();
}

void turnWheel(Vec2 point, double notches)
{
    state().injected.push_back({.kind = Kind::wheel, .point = point, .notches = {0, notches}});
}

void typeText(std::string_view text)
{
    state().injected.push_back({Kind::typed, {}, 0, std::string(text)});
}

void pressKey(int key, int modifiers)
{
    // Both are queued together, so if the press is dropped, the release finds its key in
    // droppedKeys and is dropped too.
    state().injected.push_back({Kind::keyDown, {}, key, {}, modifiers});
    state().injected.push_back({Kind::keyUp, {}, key, {}, modifiers});
}

}

namespace input {

void collect(bool waiting)
{
    for (Event& event : std::exchange(state().injected, {}))
        enqueue(std::move(event), waiting);
    SDL_Event event;
    while (SDL_PollEvent(&event))
        if (auto own = translated(event))
            enqueue(std::move(*own), waiting);
}

void deliver()
{
    // Must come before the events: clicks are judged by how long their results could be seen at
    // this moment, not by when a handler gets to them.
    state().clicks.look(clocks::monotonic());
    // Added behind what a wait has left in the queue, so the order of arrival is kept.
    collect(false);
    // A handler may wait; what comes meanwhile is for the next frame.
    for (const Event& event : std::exchange(state().queue, {}))
        deliverOne(event);
}

void reset()
{
    // Drops the focus without telling the target, along with the key hook and whatever is still
    // queued.
    state() = {};
}

}
