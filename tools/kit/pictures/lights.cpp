// Light by itself, for effects: glows, gleams, rays, sparks, rings, flames and lightning. All fade out before
// the picture's edge.
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "wish.h"

using colours::mix;
using colours::white;

namespace {

// Brightest in the middle, where it is nearly white.
void light(Canvas& canvas, const Wish& wish, const std::function<double(double x, double y)>& strength)
{
    const Colour colour = wish.colour("colour", "gold");
    const Box all{0, 0, wish.width, wish.height};
    // Turns points of the picture into -1 to 1 with 0 in the middle, so that strengths don't
    // depend on the size: in a width of 128, x = 96 becomes 0.5.
    const auto at = [&](double x, double y) {
        return strength((x - wish.width / 2) / (wish.width / 2), (y - wish.height / 2) / (wish.height / 2));
    };
    canvas.shine(
        all, [&](double x, double y) { return std::clamp(at(x, y), 0.0, 1.0); }, colour, CAIRO_OPERATOR_OVER);
    // A second, nearly white layer shows where the strength exceeds 1 - heart. With 0.8, a
    // strength of 0.5 gets 0.3 of white. The strength is cut to 1 only after the subtraction, so
    // values above 1 make the heart whiter.
    const double heart = wish.number("heart", 0.8);
    canvas.shine(
        all, [&](double x, double y) { return std::clamp(at(x, y) - (1 - heart), 0.0, 1.0); },
        mix(colour, white, 0.85), CAIRO_OPERATOR_OVER);
}

// From 1 at the middle down to 0 at a distance of 1 and beyond. It is never negative, which the
// broken exponents given to std::pow need.
double fade(double distance)
{
    return std::max(0.0, 1 - distance);
}

void glow(Canvas& canvas, const Wish& wish)
{
    // A higher power draws the glow together: halfway out, 2 leaves 0.25 of the strength and 3
    // only 0.125.
    const double power = wish.number("power", 2);
    light(canvas, wish, [&](double x, double y) { return std::pow(fade(std::hypot(x, y)), power); });
}

// A slanting band, as light runs over polished metal.
void gleam(Canvas& canvas, const Wish& wish)
{
    const double slant = wish.number("slant", 0.4);
    light(canvas, wish, [&](double x, double y) {
        // The division keeps the band inside the picture: at y = 1 and a slant of 0.4 its middle
        // is at x = -0.4 and it reaches 0.6 to each side, just to -1. The slant must stay below 1.
        const double across = std::abs(x + y * slant) / (1 - slant);
        return std::pow(fade(across), 1.6) * std::pow(fade(std::abs(y) * 0.92), 0.35);
    });
}

void rays(Canvas& canvas, const Wish& wish)
{
    // Should be whole: at the left, where atan2 jumps from pi to -pi, a fraction would space the
    // rays unevenly.
    const double count = wish.number("count", 12);
    light(canvas, wish, [&](double x, double y) {
        // The wave runs from 0 to 1 once for each ray; its third power below makes the rays
        // narrow, as 0.5 becomes 0.125.
        const double wave = 0.5 + 0.5 * std::cos(std::atan2(y, x) * count), distance = std::hypot(x, y);
        return std::pow(wave, 3) * std::pow(fade(distance), 1.2) + std::pow(fade(distance * 1.4), 3);
    });
}

void spark(Canvas& canvas, const Wish& wish)
{
    light(canvas, wish, [](double x, double y) {
        // Two crossed beams, fading slowly along and quickly across. Taking the stronger one keeps
        // them from adding up where they meet.
        const double cross = std::max(
            fade(std::abs(x)) * std::exp(-std::abs(y) * 22), fade(std::abs(y)) * std::exp(-std::abs(x) * 22));
        return cross * 1.2 + std::pow(fade(std::hypot(x, y) * 2.2), 2);
    });
}

void ring(Canvas& canvas, const Wish& wish)
{
    // Half the ring's breadth, in half pictures: 0.2 is brightest at a distance of 0.8 and gone at
    // 0.6 and 1. It divides, so it can't be 0.
    const double thick = wish.number("thick", 0.2);
    light(canvas, wish, [&](double x, double y) {
        return std::pow(fade(std::abs(std::hypot(x, y) - (1 - thick)) / thick), 1.5);
    });
}

// A ring that a light runs along, clockwise, with its tail behind it.
void sweep(Canvas& canvas, const Wish& wish)
{
    const double thick = wish.number("thick", 0.12), count = wish.number("count", 1);
    light(canvas, wish, [&](double x, double y) {
        // The 1 keeps the turn positive for std::fmod. As y grows downwards, turns grow clockwise.
        const double turn = std::atan2(y, x) / (2 * std::numbers::pi) + 1;
        // Grows from 0 at the tail's end to 1 at its head. The tip takes the last 1/24 back to 0,
        // so that the head has no hard edge. A whole count avoids a seam at the left.
        const double tail = std::fmod(turn * count, 1), tip = std::min(1.0, (1 - tail) * 24);
        // The ring grows with the light, from 0.4 of its thickness at the tail's end to all of it
        // at the head.
        return std::pow(fade(std::abs(std::hypot(x, y) - (1 - thick)) / (thick * (0.4 + 0.6 * tail))), 1.4)
            * std::pow(tail, 2) * tip;
    });
}

// A needle of light, upright.
void streak(Canvas& canvas, const Wish& wish)
{
    light(canvas, wish, [](double x, double y) {
        const double length = fade(std::abs(y));
        // At the upper and lower ends the length is 0, and dividing by its root would give no
        // number in the middle.
        return length > 0 ? std::pow(fade(std::abs(x) / std::sqrt(length)), 1.5) * std::pow(length, 0.8) : 0;
    });
}

// Light that rises from the ground and is lost above.
void column(Canvas& canvas, const Wish& wish)
{
    light(canvas, wish, [](double x, double y) {
        // The height is 0 at the lower edge and 1 at the upper one. The light rises to full
        // strength within the lowest ninth, then weakens.
        const double height = (1 - y) / 2, beam = std::pow(fade(std::abs(x)), 1.5);
        const double stripes = 0.8 + 0.2 * std::cos(x * 21);
        return beam * stripes * std::pow(1 - height, 1.1) * std::min(1.0, height * 9);
    });
}

// Unlike other lights it is yellow inside.
void flame(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "orange");
    const double bend = wish.number("bend", 0.15);
    const auto tongue = [&](double size) {
        // The size is copied because it is gone once tongue() returns, while the wish and the bend
        // outlive the drawing. These functions get points of the picture, not the -1 to 1 of
        // light().
        return [&, size](double px, double py) {
            const double x = px / wish.width * 2 - 1, height = (1 - py / wish.height) / size;
            // Above the tip, 1 - height would be negative and std::pow below would give no number.
            if (height >= 1)
                return 0.0;
            const double wide
                = 0.85 * size * std::sqrt(std::min(1.0, height * 4)) * std::pow(1 - height, 0.8);
            // height * size is the height in the whole picture, so that all three tongues sway
            // along the same curve. The 2.2 keeps the inner part of each evenly bright.
            return std::min(1.0, 2.2 * fade(std::abs(x - bend * std::sin(height * size * 6)) / wide))
                * std::min(1.0, (1 - height) * 2);
        };
    };
    const Box all{0, 0, wish.width, wish.height};
    // From the largest to the smallest, as each tongue covers part of the one before.
    canvas.shine(all, tongue(1), colour, CAIRO_OPERATOR_OVER);
    canvas.shine(all, tongue(0.72), mix(colour, style::colour("gold"), 0.75), CAIRO_OPERATOR_OVER);
    canvas.shine(all, tongue(0.45), mix(style::colour("gold"), white, 0.75), CAIRO_OPERATOR_OVER);
}

// From the upper edge to the lower one.
void lightning(Canvas& canvas, const Wish& wish)
{
    constexpr int bends = 9;
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)));
    std::array<double, bends + 1> places{};
    // The first and last places stay 0, so the bolt begins and ends in the middle. The same seed
    // gives the same bolt.
    for (int n = 1; n < bends; ++n)
        places[static_cast<std::size_t>(n)] = dice.between(-0.4, 0.4);
    light(canvas, wish, [&](double x, double y) {
        // Staying below 1 keeps n at 8 or less, so that places[n + 1] exists on the lower edge
        // too.
        const double at = std::clamp((y + 1) / 2, 0.0, 0.9999) * bends;
        const auto n = static_cast<std::size_t>(at);
        // Sideways points for each point down. Dividing by std::hypot(1, slope) below turns the
        // level distance into the one straight across the bolt, which keeps slanting pieces as
        // thick as upright ones.
        const double slope = (places[n + 1] - places[n]) * bends / 2 * wish.width / wish.height;
        const double middle = std::lerp(places[n], places[n + 1], at - std::floor(at));
        const double distance = std::abs(x - middle) / std::hypot(1, slope);
        const double glow = std::exp(-distance * 26) + 0.45 * std::exp(-distance * 7);
        return glow * std::min(1.0, (1 - std::abs(x)) * 4) * std::min(1.0, (1 - std::abs(y)) * 8);
    });
}

// Around something with corners, such as a selected thing or a button: brightest at the edge of `width` x
// `height` less `reach`.
void halo(Canvas& canvas, const Wish& wish)
{
    const double reach = wish.number("reach", 14), radius = wish.number("radius", 12);
    const double halfX = wish.width / 2, halfY = wish.height / 2;
    light(canvas, wish, [&](double x, double y) {
        // How far a point lies beyond the straight part of each side, in points and not in halves,
        // so that corners stay round in any format.
        const double outX = std::abs(x) * halfX - (halfX - reach - radius),
                     outY = std::abs(y) * halfY - (halfY - reach - radius);
        // Distance to the rounded edge, negative inside. At 120 x 120 with the usual values, a
        // point 46 right of the middle has outX = 12 and so a distance of 0, the brightest; at 60
        // it is 14 and the light is gone.
        const double distance = std::hypot(std::max(outX, 0.0), std::max(outY, 0.0))
            + std::min(std::max(outX, outY), 0.0) - radius;
        return std::pow(fade(std::abs(distance) / reach), 1.8);
    });
}

}

std::vector<Kind> kinds::lights()
{
    return {{"glow", 128, 128, glow}, {"gleam", 64, 64, gleam}, {"rays", 256, 256, rays},
        {"spark", 48, 48, spark}, {"ring", 128, 128, ring}, {"halo", 120, 120, halo},
        {"sweep", 128, 128, sweep}, {"streak", 24, 128, streak}, {"column", 160, 320, column},
        {"flame", 64, 120, flame}, {"lightning", 160, 480, lightning}};
}
