// What things lie on: windows, fields, rows, frames by quality, ribbons and bubbles. All keep their
// decoration in the corners, so that they can be stretched.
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

// Slanting stripes, as on a court's apron; they fade out to the right.
void stripes(Canvas& canvas, const Box& area, const Colour& colour, double width)
{
    // Ends the clipping below together with the function.
    const Canvas::Keep state = canvas.keep();
    canvas.box(area.x, area.y, area.width, area.height).clip();
    // Each stripe leans right by the area's height, so the first starts that far to the left, or
    // the upper left corner would stay bare. Steps of twice the width make gaps as wide as the
    // stripes.
    for (double x = area.x - area.height; x < area.x + area.width; x += width * 2)
        canvas.polygon({x, area.y + area.height, x + area.height, area.y, x + area.height + width, area.y,
            x + width, area.y + area.height});
    // One filling for all stripes, so that they fade across the whole area and not each by itself.
    canvas.fill({{0, colour}, {1, colour.alpha(0)}}, area.x, 0, area.x + area.width, 0);
}

// The band on which a title stands, above a line of the accent's colour.
void head(Canvas& canvas, const Box& area, double striped, const Wish& wish)
{
    // "striped" says how far the stripes reach from the left; the band itself takes the whole
    // area.
    const Colour band = wish.colour("band", "band"), accent = wish.colour("accent", "gold");
    canvas.box(area.x, area.y, area.width, area.height)
        .paint({.fill = {{0, lighter(band, 0.22)}, {1, darker(band, 0.12)}},
            .below = {{black.alpha(0.45), 0, 3, 6}},
            .inside = {{lighter(band, 0.6).alpha(0.7), 0, 1.5, 1}}});
    stripes(canvas, {area.x, area.y, striped, area.height}, white.alpha(0.07), 13);
    // The lowest 3 points of the area, drawn last so that the line covers the stripes' ends.
    const double line = area.y + area.height - 3;
    canvas.box(area.x, line, area.width, 3)
        .fill({{0, lighter(accent, 0.3)}, {1, darker(accent, 0.15)}}, 0, line, 0, line + 3);
}

// The window that opens above a screen. "title" is the height of its head, 0 for none.
void panel(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "panel"), frame = wish.colour("frame", "frame");
    const double title = wish.number("title", 58), radius = 18, edge = 8;
    // The frame leaves 8 points around it and 2 more below, where its shadow falls.
    const double width = wish.width - edge * 2, height = wish.height - edge * 2 - 2;
    canvas.box(edge, edge, width, height, radius)
        .paint({.fill = {{0, lighter(frame, 0.45)}, {0.12, frame}, {1, darker(frame, 0.42)}},
            .line = ink(colour),
            .lineWidth = 2,
            .below = {{black.alpha(0.6), 0, 3, 7}},
            .inside = {{white.alpha(0.65), 0, 1.5, 1}}});
    // The inner pane leaves 4 points of the frame to be seen on each side. Its radius is smaller
    // by the same 4, so that both corners bend around one centre.
    const double in = edge + 4;
    canvas.box(in, in, width - 8, height - 8, radius - 4)
        .paint({.fill = {{0, lighter(colour, 0.06)}, {1, darker(colour, 0.28)}},
            .line = ink(colour).alpha(0.8),
            .lineWidth = 1,
            .inside = {{lighter(colour, 0.3).alpha(0.35), 0, 0, 16}}});
    if (title <= 0)
        return;
    // The head has square corners, which would cover the frame's round ones without this clipping.
    const Canvas::Keep state = canvas.keep();
    canvas.box(in, in, width - 8, height - 8, radius - 4).clip();
    head(canvas, {in, in, width - 8, title}, width * 0.42, wish);
}

// Along the upper edge of a whole screen, with its shadow.
void screenHead(Canvas& canvas, const Wish& wish)
{
    // Starts 4 points outside, so that the band's sides and upper edge are cut off by the picture.
    // A height of 64 puts the accent's line at 53 to 56 and leaves 8 points for the shadow.
    head(canvas, {-4, -4, wish.width + 8, wish.height - 4}, 400, wish);
}

// The darker field inside a window on which lists lie.
void field(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "field");
    // One point more is left free below than above, for the rim in the frame's colour that shows
    // under the lower edge.
    canvas.box(2, 2, wish.width - 4, wish.height - 5, wish.number("radius", 12))
        .paint({.fill = gradient(darker(colour, 0.12), colour),
            .line = ink(colour).alpha(0.55),
            .lineWidth = 1,
            .below = {{style::colour("frame").alpha(0.4), 0, 1.2, 0.6}},
            .inside = {{black.alpha(0.5), 0, 2, 6}}});
}

// Where a card or a thing may be put: a hollow with a dashed edge.
void slot(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "field"), frame = wish.colour("frame", "frame");
    canvas.box(3, 3, wish.width - 6, wish.height - 7, 12)
        .paint({.fill = gradient(darker(colour, 0.25), colour), .inside = {{black.alpha(0.45), 0, 2, 5}}});
    // Dashes stay set on the pen until the state is restored; without this, later strokes on the
    // canvas would be dashed too.
    const Canvas::Keep state = canvas.keep();
    constexpr double dashes[]{9, 6};
    cairo_set_dash(canvas.pen(), dashes, 2, 0);
    // One point inside the hollow's edge, with the radius smaller by 1 to match.
    canvas.box(4, 4, wish.width - 8, wish.height - 9, 11).stroke(frame.alpha(0.7), 1.6);
}

// One line of a list, or a card in a grid.
void row(Canvas& canvas, const Wish& wish)
{
    // A pressed row looks the same as a selected one.
    const bool selected = wish.text("state") == "selected" || wish.text("state") == "pressed";
    const Colour colour = wish.colour("colour", "row"), accent = wish.colour("accent", "gold");
    const double radius = wish.number("radius", 10);
    // Only the glow of this box is meant to be seen: the row drawn next has the same place and
    // size and lies over the rest.
    if (selected)
        canvas.box(5, 4, wish.width - 10, wish.height - 10, radius)
            .paint({.fill = gradient(accent), .lineWidth = 0, .below = {{accent.alpha(0.7), 0, 0, 6, 1}}});
    // Selecting changes colours and the line but not the box, so a row doesn't shift when its
    // state changes.
    canvas.box(5, 4, wish.width - 10, wish.height - 10, radius)
        .paint({.fill
            = {{0, lighter(colour, selected ? 0.24 : 0.1)}, {1, darker(colour, selected ? 0.02 : 0.14)}},
            .line = selected ? accent : ink(colour).alpha(0.75),
            .lineWidth = selected ? 2.4 : 1.2,
            .below = {{black.alpha(0.4), 0, 2, 3}},
            .inside = {{lighter(colour, 0.45).alpha(0.8), 0, 1.3, 0.8},
                {darker(colour, 0.5).alpha(0.4), 0, -1.5, 1.5}}});
}

// The frame around an item's or a player's picture, lit in its quality's colour.
void qualityFrame(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "quality-grey");
    // All measures are for a picture of 90 x 90 and grow with the shorter side: at 180 the unit is
    // 2 and the band 10 points wide.
    const double size = std::min(wish.width, wish.height), unit = size / 90, edge = 3 * unit, band = 5 * unit;
    // One unit less in height makes room for the shadow below.
    const double radius = 13 * unit, width = wish.width - edge * 2, height = wish.height - edge * 2 - unit;
    canvas.box(edge, edge, width, height, radius)
        .paint({.fill = {{0, lighter(colour, 0.7)}, {0.3, lighter(colour, 0.15)},
                    {0.75, darker(colour, 0.15)}, {1, darker(colour, 0.3)}},
            .line = ink(colour),
            .lineWidth = 1.5 * unit,
            .below = {{black.alpha(0.5), 0, 1.5 * unit, 2.5 * unit}},
            .inside = {{white.alpha(0.85), 0, 1.3 * unit, 0.8 * unit}}});
    // Mostly the quality's own colour, darkened, with 0.3 of the field's mixed in; the inner pane
    // fades towards it from its middle.
    const Colour ground = mix(darker(colour, 0.45), style::colour("field"), 0.3);
    canvas.box(edge + band, edge + band, width - band * 2, height - band * 2, radius - band * 0.6)
        .paint({.fill = {{0, mix(lighter(colour, 0.12), ground, 0.25)}, {0.55, mix(colour, ground, 0.62)},
                    {1, darker(ground, 0.12)}},
            .radial = true,
            .line = ink(colour),
            .lineWidth = 1.2 * unit,
            .inside = {{black.alpha(0.5), 0, 1.5 * unit, 5 * unit}}});
    // Bright corners catch the eye more than a bright frame would.
    for (const double side : {0.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        // The origin goes to the frame's lower corner on this side, so negative y in the path
        // leads up along the frame.
        canvas.move(side == 0 ? edge : wish.width - edge, edge + height);
        // A negative width turns the same path around for the right corner. Scaling by the unit
        // lets the path keep the numbers of the 90 x 90 picture.
        canvas.scale(side == 0 ? unit : -unit, unit);
        canvas.path("M1.5-26L8-19V-12Q8-8 12-8H19L26-1.5H12Q1.5-1.5 1.5-12Z")
            .paint({.fill = gradient(lighter(colour, 0.75), lighter(colour, 0.3)),
                .inside = {{white, 0.8, 0.8, 0.8}}});
    }
}

// The same border without its ground, to lie over what the ground shows.
void qualityRing(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "quality-grey");
    // Its measures follow qualityFrame(), so the outer edges agree at the same size. The band is 7
    // units instead of 5 and thus reaches 2 over the ground, hiding the edge of what lies there.
    const double unit = std::min(wish.width, wish.height) / 90, edge = 3 * unit, band = 7 * unit,
                 radius = 13 * unit;
    const double width = wish.width - edge * 2, height = wish.height - edge * 2 - unit;
    const Canvas::Keep state = canvas.keep();
    // With this rule the part inside both boxes counts as outside, which leaves the hole. The
    // boxes have to be in one path for that, and the rule is put back with the state.
    cairo_set_fill_rule(canvas.pen(), CAIRO_FILL_RULE_EVEN_ODD);
    canvas.box(edge, edge, width, height, radius)
        .box(edge + band, edge + band, width - band * 2, height - band * 2, radius - band * 0.6);
    canvas.paint({.fill = {{0, lighter(colour, 0.7)}, {0.3, lighter(colour, 0.1)}, {0.7, darker(colour, 0.2)},
                      {1, lighter(colour, 0.2)}},
        .line = ink(colour),
        .lineWidth = 1.5 * unit,
        .inside = {{darker(colour, 0.5).alpha(0.6), 0, -1.3 * unit, 1.2 * unit},
            {white.alpha(0.85), 0, 1.2 * unit, 0.8 * unit}}});
    // One small star of four points for each tier, 14 units apart and centred on the upper band:
    // three stand at -14, 0 and 14 units from the middle, two at -7 and 7. A tier of 0 draws none.
    for (int n = 0; n < static_cast<int>(wish.number("tier")); ++n)
        canvas
            .star(wish.width / 2 + (n - (wish.number("tier") - 1) / 2) * 14 * unit, edge + band / 2,
                5.5 * unit, 2.6 * unit, 4)
            .paint({.fill = gradient(white, lighter(colour, 0.6)),
                .line = ink(colour),
                .lineWidth = 1.2 * unit});
}

void ribbon(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "red");
    // The tails and the band follow the height alone, so a longer ribbon only gets a longer
    // middle. At a height of 56 the tail measures 42 and the band ends at 44.8.
    const double w = wish.width, h = wish.height, tail = h * 0.75, top = 2, bottom = h * 0.8;
    for (const double side : {0.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        // The right tail is the left one mirrored: x becomes w - x.
        if (side > 0) {
            canvas.move(w, 0);
            canvas.scale(-1, 1);
        }
        // The last point lies inwards from the outer edge and cuts the notch into the tail's end.
        canvas.polygon({3, h * 0.2, tail * 1.2, h * 0.2, tail * 1.2, h - 3, 3, h - 3, 3 + h * 0.25, h * 0.6})
            .paint({.fill = gradient(darker(colour, 0.2), darker(colour, 0.35)),
                .line = ink(colour),
                .lineWidth = 1.4,
                .below = {{black.alpha(0.4), 0, 1.5, 2}}});
        // The fold: a dark corner under the band, where the ribbon seems to turn back behind it.
        canvas.polygon({tail * 0.8, bottom, tail * 1.2, bottom, tail * 1.2, h - 3}).fill(darker(colour, 0.6));
    }
    // Comes after the tails because it covers their inner ends: they reach to 1.2 of the tail's
    // measure and the band starts at 0.8. At 300 x 56 it starts at 33.6 and is 232.8 wide.
    canvas.box(tail * 0.8, top, w - tail * 1.6, bottom - top, 3)
        .paint({.fill = {{0, lighter(colour, 0.3)}, {0.5, colour}, {1, darker(colour, 0.12)}},
            .line = ink(colour),
            .lineWidth = 1.4,
            .below = {{black.alpha(0.4), 0, 1.5, 2}},
            .inside = {{white.alpha(0.7), 0, 1.3, 0.8}}});
    if (wish.has("text"))
        canvas.text(wish.text("text"), w / 2, (top + bottom) / 2, {.size = h * 0.46, .spacing = 2})
            .paint(style::caption(colour, h * 0.46));
}

void bubble(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "paper");
    const double w = wish.width, h = wish.height, foot = 16, at = 44;
    // Leaves the foot's 16 points and 5 more below the body: at a height of 110 the body ends at
    // 89 and the foot at 105.
    const double right = w - 4, low = h - foot - 5, r = 14;
    cairo_t* pen = canvas.pen();
    // Clockwise from the upper right corner. Cairo joins each arc to the point before by a
    // straight line, so the sides need no calls of their own.
    cairo_arc(pen, right - r, 3 + r, r, -M_PI / 2, 0);
    cairo_arc(pen, right - r, low - r, r, 0, M_PI / 2);
    // The foot leaves the lower edge at x = 58, runs to its tip at 32 and comes back at 38. These
    // places don't depend on the width, so it stays at the left of a longer bubble.
    cairo_line_to(pen, at + 14, low);
    cairo_curve_to(pen, at + 10, low + foot * 0.6, at, low + foot, at - 12, low + foot);
    cairo_curve_to(pen, at - 2, low + foot * 0.7, at - 4, low + foot * 0.3, at - 6, low);
    cairo_arc(pen, 4 + r, low - r, r, M_PI / 2, M_PI);
    cairo_arc(pen, 4 + r, 3 + r, r, M_PI, M_PI * 1.5);
    cairo_close_path(pen);
    canvas.paint({.fill = gradient(lighter(colour, 0.5), colour),
        .line = ink(colour),
        .lineWidth = 1.6,
        .below = {{black.alpha(0.45), 0, 2, 3}},
        .inside = {{darker(colour, 0.3).alpha(0.5), 0, -2, 2.5}, {white, 0, 1.5, 1}}});
}

// A plate behind a short text: numbers, names, currencies.
void plate(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "night");
    // Both ends of the filling let some of the ground through, the lower one a little more.
    canvas.box(2, 2, wish.width - 4, wish.height - 5, wish.number("radius", wish.height))
        .paint({.fill = gradient(darker(colour, 0.15).alpha(0.82), colour.alpha(0.72)),
            .line = style::colour("frame").alpha(0.55),
            .lineWidth = 1.2,
            .inside = {{black.alpha(0.55), 0, 1.5, 3}}});
}

// What tooltips and short messages stand on: dark glass in a thin double outline, as texts reach to its edge.
void tip(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "night"), frame = wish.colour("frame", "frame");
    const double width = wish.width, height = wish.height, radius = wish.number("radius", 9);
    // The outer of two boxes. The next one covers all but a rim of 1.6 points, which remains as
    // the bright line between two dark ones.
    canvas.box(1, 1, width - 2, height - 2, radius)
        .paint({.fill = {{0, lighter(frame, 0.35)}, {1, darker(frame, 0.3)}},
            .line = ink(colour),
            .lineWidth = 1});
    // Both the inset and the radius differ by 1.6 from the outer box, so the rim is equally thick
    // around the corners.
    canvas.box(2.6, 2.6, width - 5.2, height - 5.2, radius - 1.6)
        .paint({.fill = gradient(darker(colour, 0.3), darker(colour, 0.55)),
            .line = ink(colour),
            .lineWidth = 0.6,
            .inside = {{frame.alpha(0.3), 0, 0, 3}}});
}

// The bar that a tooltip's title stands on, between its outlines.
void tipTitle(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "frame"); // the names on it have all colours of quality
    // Starts 3 points in from each side, just within the inner box of tip(), which begins at 2.6.
    // The colour is faint, as the tooltip's own ground should show through.
    canvas.box(3, 0, wish.width - 6, wish.height)
        .fill({{0, colour.alpha(0.08)}, {1, colour.alpha(0.24)}}, 0, 0, 0, wish.height);
    canvas.box(3, wish.height - 1.5, wish.width - 6, 1.5).fill(wish.colour("accent", "gold").alpha(0.8));
}

// Darkness for behind windows and texts: even, or fading out to both sides.
void shade(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "night");
    const double opacity = wish.number("opacity", 0.7);
    // Only sets the path; whichever branch follows fills it.
    canvas.box(0, 0, wish.width, wish.height);
    // Full strength holds from a quarter to three quarters of the width. The ends use the same
    // colour with no opacity, so that only the opacity changes on the way.
    if (wish.value("soft").truth())
        canvas.fill({{0, colour.alpha(0)}, {0.25, colour.alpha(opacity)}, {0.75, colour.alpha(opacity)},
                        {1, colour.alpha(0)}},
            0, 0, wish.width, 0);
    else
        canvas.fill(colour.alpha(opacity));
}

}

// The names by which kinds::find() knows these pictures, each with its measures and the function
// that draws it.
std::vector<Kind> kinds::panels()
{
    return {
        {"panel", 720, 480, panel},
        {"screen-head", 960, 64, screenHead},
        {"field", 300, 200, field},
        {"slot", 126, 150, slot},
        {"row", 420, 90, row},
        {"quality-frame", 90, 90, qualityFrame},
        {"quality-ring", 90, 90, qualityRing},
        {"ribbon", 300, 56, ribbon},
        {"bubble", 300, 110, bubble},
        {"plate", 150, 34, plate},
        {"tip", 48, 48, tip},
        {"tip-title", 60, 25, tipTitle},
        {"shade", 64, 64, shade},
    };
}
