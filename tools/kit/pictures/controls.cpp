// What players press, tick, drag and read values from: buttons, boxes, bars, tabs and marks.
#include <algorithm>
#include <cmath>

#include "wish.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;
using style::ink;

namespace {

enum class State { normal, pressed, disabled };

State stateOf(const Wish& wish)
{
    const std::string state = wish.text("state", "normal");
    // Any other word counts as normal, "selected" included; tabs and check boxes look for that one
    // themselves.
    return state == "pressed" ? State::pressed : state == "disabled" ? State::disabled : State::normal;
}

// The thickness of a key seen from slightly above: its side shows below the face, less of it when pressed.
struct KeyShape {
    double x, y, width, height, radius, side;

    // Rounded up, so that even a thin key visibly moves: a side of 4 sinks by 3, and one of 2
    // disappears altogether.
    double sunk(State state) const { return state == State::pressed ? std::ceil(side * 0.6) : 0; }
    // Text and signs are centred here so that they go down with the face. A button 48 high has its
    // middle at 21.25, and at 24.25 when pressed.
    double middle(State state) const { return y + sunk(state) + (height - side) / 2; } // of the face
};

void key(Canvas& canvas, const KeyShape& shape, const Colour& colour, State state)
{
    const double sunk = shape.sunk(state);
    const Colour face = state == State::pressed ? darker(colour, 0.1) : colour;
    // The body loses at the top what it sinks, so its lower edge stays where it is. The face keeps
    // its height and moves down, which covers part of the side.
    canvas.box(shape.x, shape.y + sunk, shape.width, shape.height - sunk, shape.radius)
        .paint({.fill = gradient(darker(colour, 0.32), darker(colour, 0.45)),
            .line = ink(colour),
            .lineWidth = 1.5,
            .below = {{black.alpha(0.42), 0, 1.5, 2.5}}});
    // The three looks share this one path. The normal face jumps in brightness near its middle,
    // which reads as gloss; a pressed one is darkest at the top, as if in the shadow of its rim.
    canvas.box(shape.x, shape.y + sunk, shape.width, shape.height - shape.side, shape.radius);
    if (state == State::pressed)
        canvas.paint({.fill = {{0, darker(face, 0.14)}, {0.5, face}, {1, lighter(face, 0.08)}},
            .inside = {{ink(colour).alpha(0.5), 0, 2.5, 4}, {white.alpha(0.25), 0, -1, 0.8}}});
    else if (state == State::disabled) // without the gloss that invites the finger
        canvas.paint({.fill = gradient(lighter(face, 0.12), darker(face, 0.14)),
            .inside = {{white.alpha(0.35), 0, 1.3, 0.8}}});
    else
        canvas.paint({.fill
            = {{0, lighter(face, 0.42)}, {0.48, lighter(face, 0.1)}, {0.5, face}, {1, darker(face, 0.06)}},
            .inside = {{lighter(face, 0.55).alpha(0.6), 0, -1.2, 1.2},
                {lighter(face, 0.3).alpha(0.5), 0, 0, 6}, {white.alpha(0.9), 0, 1.3, 0.8}}});
}

Colour unavailable()
{
    return darker(style::colour("disabled"), 0.12);
}

Colour keyColour(const Wish& wish, State state)
{
    // A disabled key ignores the colour of the wish.
    return state == State::disabled ? unavailable() : wish.colour("colour", "gold");
}

void button(Canvas& canvas, const Wish& wish)
{
    const State state = stateOf(wish);
    // The side grows with the button but stays between 2 and 7: a height of 48 gives 4, and one of
    // 120 would give 10 and gets 7.
    const double side = std::clamp(std::round(wish.height * 0.085), 2.0, 7.0);
    const KeyShape shape{3, 2.5, wish.width - 6, wish.height - 6.5,
        wish.number("radius", std::clamp(wish.height * 0.24, 6.0, 20.0)), side};
    const Colour colour = keyColour(wish, state);
    key(canvas, shape, colour, state);
    if (wish.has("text")) {
        // The size follows the height only, 22 on a button of 48, and stops at 34. The caller has
        // to make the button wide enough for its words.
        const double size = std::round(std::min(wish.height * 0.46, 34.0));
        canvas
            .text(wish.text("text"), wish.width / 2, shape.middle(state),
                {.size = size, .spacing = size * 0.08})
            .paint(style::caption(colour, size));
    }
}

// Shapes that stand on round keys and in small marks, in a field of -1 to 1.
void sign(Canvas& canvas, std::string_view name)
{
    // This only lays the path. The caller moves and scales the canvas beforehand and paints
    // afterwards. An unknown name adds no shape.
    if (name == "close")
        canvas.path("M-.62-.92L0-.3 .62-.92 .92-.62 .3 0 .92 .62 .62 .92 0 .3-.62 .92-.92 .62-.3 0-.92-.62Z");
    else if (name == "plus")
        canvas.path("M-.24-.9H.24V-.24H.9V.24H.24V.9H-.24V.24H-.9V-.24H-.24Z");
    else if (name == "minus")
        canvas.path("M-.9-.24H.9V.24H-.9Z");
    else if (name == "tick")
        canvas.path("M-.95 .05L-.6-.3-.22 .12 .62-.8 .98-.45-.2 .85Z");
    else if (name == "left")
        canvas.path("M.35-.95L.75-.55 .2 0 .75 .55 .35 .95-.65 0Z");
    else if (name == "right")
        canvas.path("M-.35-.95L-.75-.55-.2 0-.75 .55-.35 .95 .65 0Z");
    else if (name == "up")
        canvas.path("M-.95 .35L-.55 .75 0 .2 .55 .75 .95 .35 0-.65Z");
    else if (name == "down")
        canvas.path("M-.95-.35L-.55-.75 0-.2 .55-.75 .95-.35 0 .65Z");
    else if (name == "back")
        canvas.path("M-.95 0L-.1-.8V-.35H.35C.75-.35 .95 0 .9 .7 .75 .4 .6 .32 .35 .32H-.1V.8Z");
    else if (name == "question")
        canvas.text("?", 0, 0, {.size = 2.3});
    else if (name == "alert")
        canvas.text("!", 0, 0, {.size = 2.3});
    else if (name == "lock")
        canvas.path("M-.7-.05H-.52V-.35A.52 .55 0 0 1 .52-.35V-.05H.7V.9H-.7ZM-.24-.05H.24V-.35A.24 .28 0 0 "
                    "0-.24-.35Z");
}

void roundKey(Canvas& canvas, const Wish& wish)
{
    const State state = stateOf(wish);
    const double size = std::min(wish.width, wish.height), side = std::max(2.0, std::round(size * 0.07));
    const Colour colour = keyColour(wish, state);
    // The key is centred across the picture but hangs from the top, so extra height stays empty
    // below it.
    const KeyShape shape{
        (wish.width - size) / 2 + 3, 2.5, size - 6, size - 6.5, wish.number("radius", size), side};
    key(canvas, shape, colour, state);
    const double reach = size * 0.2;
    canvas.move(wish.width / 2, shape.middle(state));
    canvas.scale(reach, reach);
    sign(canvas, wish.text("sign", "close"));
    // The canvas is scaled by reach, so widths and shadows are divided by it to come out in
    // pixels: 1.3 stays 1.3 on a key of any size.
    canvas.paint({.fill = gradient(white, mix(white, colour, 0.14)),
        .line = ink(colour).alpha(0.75),
        .lineWidth = 1.3 / reach,
        .below = {{ink(colour).alpha(0.5), 0, 1.5 / reach, 1.5 / reach}}});
}

void arrow(Canvas& canvas, const Wish& wish)
{
    const State state = stateOf(wish);
    const Colour colour = keyColour(wish, state);
    const double reach = std::min(wish.width, wish.height) / 2 - 4, unit = 1 / reach;
    canvas.move(wish.width / 2, wish.height / 2 + (state == State::pressed ? 1 : 0));
    canvas.scale(reach, reach);
    sign(canvas, wish.text("sign", "right"));
    // unit * reach is 1, so the look gets the same scale of 1/26 at every size. Line and shadow
    // are set after it because they replace what the look brings along, and they are measured in
    // pixels.
    Look look = style::solid(state == State::pressed ? darker(colour, 0.15) : colour, unit * reach / 26);
    look.line = ink(colour);
    look.lineWidth = 1.6 * unit;
    look.below = {{black.alpha(0.45), 0, 1.5 * unit, 2 * unit}};
    canvas.paint(look);
}

// A hollow in the panel: where values are typed, ticked or filled in.
Look hollow(const Colour& ground)
{
    // The light is turned round compared with a key: shadow falls inside from the upper edge and a
    // bright line lies below, so the surface seems to go down.
    return {.fill = gradient(darker(ground, 0.3), ground),
        .line = mix(ground, black, 0.45),
        .lineWidth = 1,
        .below = {{lighter(ground, 0.5).alpha(0.45), 0, 1.2, 0.6}},
        .inside = {{black.alpha(0.6), 0, 2, 4}}};
}

void checkBox(Canvas& canvas, const Wish& wish)
{
    const double size = std::min(wish.width, wish.height) - 5;
    canvas.box(2.5, 2, size, size, size * 0.24).paint(hollow(style::colour("hollow")));
    canvas.box(3.5, 3, size - 2, size - 2, size * 0.2).stroke(style::colour("frame").alpha(0.75), 1.5);
    // Either "on" or the state "selected" sets the tick. Without them the empty box is all there
    // is.
    if (!wish.value("on").truth() && wish.text("state") != "selected")
        return;
    const Colour colour = wish.colour("colour", "gold");
    // The tick sits slightly right of and above the middle of the box, and its field is a little
    // smaller than the box. With a size of 35 one of its units is 16.45 pixels.
    canvas.move(wish.width / 2 + size * 0.03, 2 + size * 0.46);
    canvas.scale(size * 0.47, size * 0.47);
    sign(canvas, "tick");
    Look look = style::solid(colour, 0.05);
    look.below = {{black.alpha(0.5), 0, 0.1, 0.12}};
    canvas.paint(look);
}

void editBox(Canvas& canvas, const Wish& wish)
{
    canvas.box(2, 2, wish.width - 4, wish.height - 5, wish.number("radius", 8))
        .paint(hollow(wish.colour("colour", "hollow")));
    // Half a pixel further in, a line of width 1 covers whole pixels and stays sharp. The radius
    // shrinks by the same half to keep both curves parallel.
    canvas.box(2.5, 2.5, wish.width - 5, wish.height - 6, wish.number("radius", 8) - 0.5)
        .stroke(style::colour("frame").alpha(0.5), 1);
}

void track(Canvas& canvas, const Wish& wish)
{
    const double radius = wish.number("radius", wish.height);
    canvas.box(1.5, 1.5, wish.width - 3, wish.height - 4, radius)
        .paint(hollow(wish.colour("colour", "hollow")));
}

// Fits into a track of the same size.
void bar(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "green");
    // These edges lie 1.5 pixels inside those of the track on all four sides. At a height of 22
    // the track goes from 1.5 to 19.5 and the bar from 3 to 18. Change one and the other has to
    // follow.
    const double height = wish.height - 7, unit = std::max(0.6, height / 14);
    canvas.box(3, 3, wish.width - 6, height, wish.number("radius", wish.height));
    canvas.paint({.fill = {{0, lighter(colour, 0.45)}, {0.5, lighter(colour, 0.08)}, {0.52, colour},
                      {1, darker(colour, 0.12)}},
        .inside = {{darker(colour, 0.5).alpha(0.6), 0, -1.5 * unit, 1.5 * unit},
            {white.alpha(0.75), 0, unit, 0.7 * unit}}});
}

void knob(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "gold");
    const double radius = std::min(wish.width, wish.height) / 2 - 4;
    // The metal look is only the start; its fill and its shadow are replaced here.
    Look look = style::metal(mix(colour, white, 0.1), 1);
    look.fill = {{0, lighter(colour, 0.6)}, {1, darker(colour, 0.1)}};
    look.below = {{black.alpha(0.5), 0, 2, 3}};
    canvas.circle(wish.width / 2, wish.height / 2 - 0.5, radius).paint(look);
    // The small disc runs from dark to light, against the ring around it, so it looks like a dent
    // for the finger.
    canvas.circle(wish.width / 2, wish.height / 2 - 0.5, radius * 0.46)
        .paint({.fill = gradient(darker(colour, 0.25), lighter(colour, 0.15)),
            .inside = {{ink(colour).alpha(0.6), 0, 1.2, 1.5}}});
}

void tab(Canvas& canvas, const Wish& wish)
{
    // A pressed tab looks like a selected one.
    const bool selected = wish.text("state") == "selected" || wish.text("state") == "pressed";
    const Colour colour = selected         ? wish.colour("colour", "gold")
        : wish.text("state") == "disabled" ? unavailable()
                                           : style::colour("raised");
    // At a height of 46 a selected tab ends at 58, and its lower corners begin to round at 48, out
    // of sight. The others start 3 pixels lower, and their words sit 2 lower.
    const double radius = 10;
    // The foot goes on below the picture, so that the tab grows out of what it stands on.
    canvas.box(2.5, selected ? 2 : 5, wish.width - 5, wish.height + radius, radius);
    canvas.paint({.fill = {{0, lighter(colour, selected ? 0.45 : 0.16)}, {0.5, colour},
                      {1, darker(colour, selected ? 0.05 : 0.25)}},
        .line = ink(colour),
        .lineWidth = 1.5,
        .inside
        = {{white.alpha(selected ? 0.9 : 0.3), 0, 1.4, 0.8}, {lighter(colour, 0.4).alpha(0.3), 0, 0, 5}}});
    if (wish.has("text")) {
        const double size = std::round(wish.height * 0.44);
        canvas.text(wish.text("text"), wish.width / 2, wish.height / 2 + (selected ? 0 : 2), {.size = size})
            .paint(style::caption(colour, size));
    }
}

// The red dot that says "something new in here".
void dot(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "red");
    const double radius = std::min(wish.width, wish.height) / 2 - 3;
    Look look = style::solid(colour, radius / 14);
    look.line = white;
    look.lineWidth = 1.6;
    look.below = {{black.alpha(0.55), 0, 1, 2}};
    canvas.circle(wish.width / 2, wish.height / 2 - 0.5, radius).paint(look);
    // The canvas moves to the dot's middle only when there is a sign to draw, whose field is 60%
    // of the radius.
    if (const std::string name = wish.text("sign"); !name.empty()) {
        canvas.move(wish.width / 2, wish.height / 2 - 0.5);
        canvas.scale(radius * 0.6, radius * 0.6);
        sign(canvas, name);
        canvas.fill(white);
    }
}

// A lone sign as a picture: ticks, locks, pluses.
void mark(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "white");
    // "zoom" changes the size of the sign, while its shadow stays the same in pixels.
    const double reach = (std::min(wish.width, wish.height) / 2 - 3) * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height / 2 - 0.5);
    canvas.scale(reach, reach);
    sign(canvas, wish.text("sign", "tick"));
    Look look = style::solid(colour, 1 / reach);
    look.below = {{black.alpha(0.5), 0, 1.2 / reach, 2 / reach}};
    canvas.paint(look);
}

// Ten digits side by side, or what "text" says, each in a cell of the same width.
void digits(Canvas& canvas, const Wish& wish)
{
    const std::string text = wish.text("text", "0123456789");
    // The text is cut byte by byte, so it may hold only characters of one byte, such as digits and
    // plain punctuation. Ten of them on 240 pixels get 24 each, and the sixth has its middle at
    // 132. Equal cells let a reader find a digit by its place alone.
    const double cell = wish.width / static_cast<double>(text.size()), size = wish.height * 0.98;
    const Colour colour = wish.colour("colour", "gold");
    for (std::size_t n = 0; n < text.size(); ++n)
        canvas.text(text.substr(n, 1), cell * (static_cast<double>(n) + 0.5), wish.height / 2, {.size = size})
            .paint(style::lettering(colour, size));
}

// A screen's title, as layouts write theirs.
void title(Canvas& canvas, const Wish& wish)
{
    // The size is fixed and doesn't follow the picture, so a larger wish only adds room around the
    // words.
    constexpr double size = 30;
    canvas.text(wish.text("text"), wish.width / 2, wish.height / 2, {.size = size})
        .paint(style::caption(style::colour("night"), size));
}

// A call in letters of its own.
void words(Canvas& canvas, const Wish& wish)
{
    const std::string text = wish.text("text", "新");
    Font font{.size = wish.number("font", wish.height * 0.72), .slant = 0.14, .spacing = 1};
    // Some width is held back for the slant and the outline. On 240 by 60 the letters start at
    // 43.2 and have 222.7 pixels; words that need 300 shrink to about 32. Short ones aren't
    // enlarged.
    const double room = wish.width - font.size * 0.4, needed = textWidth(text, font);
    if (needed > room)
        font.size *= room / needed;
    canvas.text(text, wish.width / 2, wish.height / 2 - font.size * 0.02, font)
        .paint(style::lettering(wish.colour("colour", "gold"), font.size));
}

}

std::vector<Kind> kinds::controls()
{
    // The names here are the only way in from outside, since the functions are local to the file.
    // They may differ from the function's name, as "round-button" and roundKey do.
    return {
        {"button", 146, 48, button},
        {"round-button", 56, 56, roundKey},
        {"arrow", 44, 52, arrow},
        {"check-box", 40, 40, checkBox},
        {"edit-box", 260, 44, editBox},
        {"track", 240, 22, track},
        {"bar", 240, 22, bar},
        {"knob", 40, 40, knob},
        {"tab", 130, 46, tab},
        {"dot", 26, 26, dot},
        {"mark", 32, 32, mark},
        {"digits", 240, 32, digits},
        {"title", 136, 44, title},
        {"words", 240, 60, words},
    };
}
