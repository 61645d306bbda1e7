/*
 * Works out rectangles, affine placements and vectors in plain doubles, without any state; the
 * painter builds its bounds, clips and placed corners on these.
 */
#include "engine/pictures/geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

bool Rect::intersects(const Rect& other) const
{
    // Rectangles that merely touch count as intersecting.
    return left() <= other.right() && other.left() <= right() && bottom() <= other.top()
        && other.bottom() <= top();
}

Rect Rect::common(const Rect& other) const
{
    const Vec2 from{std::max(left(), other.left()), std::max(bottom(), other.bottom())};
    const Vec2 to{std::min(right(), other.right()), std::min(top(), other.top())};
    return {from, {std::max(0.0, to.x - from.x), std::max(0.0, to.y - from.y)}};
}

Rect Rect::around(const Rect& other) const
{
    // An empty rectangle still counts with its origin: it isn't left out.
    const Vec2 from{std::min(left(), other.left()), std::min(bottom(), other.bottom())};
    const Vec2 to{std::max(right(), other.right()), std::max(top(), other.top())};
    return {from, {to.x - from.x, to.y - from.y}};
}

Polygon Rect::corners() const
{
    return {origin, {right(), bottom()}, {right(), top()}, {left(), top()}};
}

Transform Transform::placing(Vec2 at, double degrees, Vec2 scale)
{
    // This leaves b and c exactly 0, which the painter asks for in covers and sheets; 360 degrees
    // would leave a tiny sine.
    if (degrees == 0)
        return {scale.x, 0, 0, scale.y, at.x, at.y};
    const double turn = degrees * std::numbers::pi / 180;
    const double cosine = std::cos(turn), sine = std::sin(turn);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, at.x, at.y};
}

Transform Transform::shifted(Vec2 way) const
{
    const Vec2 origin = apply(way);
    return {a, b, c, d, origin.x, origin.y};
}

Transform Transform::inverted() const
{
    if (flat())
        return {0, 0, 0, 0, 0, 0};
    const double determinant = a * d - b * c;
    // The move is undone in the inverse's own scale: doubling and then moving by 10 along x
    // inverts to halving and moving by -5.
    return {d / determinant, -b / determinant, -c / determinant, a / determinant,
        (c * ty - d * tx) / determinant, (b * tx - a * ty) / determinant};
}

Transform Transform::operator*(const Transform& inner) const
{
    // The inner move goes through this placement's turn and scale before its own move is added.
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d,
        b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
}

Rect Transform::bounds(const Rect& area) const
{
    const Vec2 corner = apply(area.origin);
    const Vec2 across{a * area.size.width, b * area.size.width},
        up{c * area.size.height, d * area.size.height};
    // The placed area is a parallelogram with the sides `across` and `up` from one corner. Sides
    // that point left or down pull the origin along: mirrored with a = -1, a width of 10 begins 10
    // further left and is still 10 wide.
    return {{corner.x + std::min(across.x, 0.0) + std::min(up.x, 0.0),
                corner.y + std::min(across.y, 0.0) + std::min(up.y, 0.0)},
        {std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y)}};
}

namespace vec {

double length(Vec2 v)
{
    return std::hypot(v.x, v.y);
}

double distance(Vec2 a, Vec2 b)
{
    return length(a - b);
}

double dot(Vec2 a, Vec2 b)
{
    return a.x * b.x + a.y * b.y;
}

double cross(Vec2 a, Vec2 b)
{
    return a.x * b.y - a.y * b.x;
}

double angle(Vec2 v)
{
    return std::atan2(v.y, v.x);
}

Vec2 rotated(Vec2 v, double radians)
{
    const double cosine = std::cos(radians), sine = std::sin(radians);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

Vec2 truncated(Vec2 v, double longest)
{
    const double now = length(v);
    // A zero vector isn't divided by its length as long as `longest` isn't negative.
    return now > longest ? v * (longest / now) : v;
}

Vec2 direction(Vec2 from, Vec2 to)
{
    const Vec2 way = to - from;
    const double size = length(way);
    return size > 0 ? way / size : Vec2{};
}

bool inside(const Polygon& shape, Vec2 p)
{
    bool inside = false;
    // For an empty shape j wraps around, but the loop doesn't run and the answer is false.
    for (std::size_t i = 0, j = shape.size() - 1; i < shape.size(); j = i++) {
        const Vec2 a = shape[i], b = shape[j];
        // Counts the sides crossed on the way from p to the right; an odd number means inside. The
        // first test passes over level sides, so the division is never by zero, and counts a
        // corner shared by a rising pair of sides once.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
            inside = !inside;
    }
    return inside;
}

}
