// Points, sizes, rectangles, colours and placements, in design points: origin lower left, y up.
#pragma once

#include <cstdint>
#include <vector>

struct Vec2 {
    double x = 0, y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, double k) { return {a.x * k, a.y * k}; }
    friend Vec2 operator/(Vec2 a, double k) { return {a.x / k, a.y / k}; }
    friend bool operator==(Vec2, Vec2) = default;
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
};

struct Size {
    double width = 0, height = 0;
    friend bool operator==(Size, Size) = default;
};

using Polygon = std::vector<Vec2>;

struct Rect {
    Vec2 origin; // the lower left corner
    Size size;

    double left() const { return origin.x; }
    double bottom() const { return origin.y; }
    double right() const { return origin.x + size.width; }
    double top() const { return origin.y + size.height; }
    Vec2 centre() const { return {origin.x + size.width / 2, origin.y + size.height / 2}; }
    bool contains(Vec2 p) const { return p.x >= left() && p.x <= right() && p.y >= bottom() && p.y <= top(); }
    bool intersects(const Rect& other) const;
    Rect common(const Rect& other) const; // what lies in both; 0 wide or high when nothing does
    Rect around(const Rect& other) const; // the smallest that holds both
    Polygon corners() const;
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Colour {
    std::uint8_t red = 255, green = 255, blue = 255;
    friend bool operator==(Colour, Colour) = default;
};

// The last two look the same: light that is added to what lies below. The design has both names.
enum class Blend { normal, oneOne, alphaOne };

// A placement: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    // Stretches, then turns counter-clockwise, then moves.
    static Transform placing(Vec2 at, double degrees, Vec2 scale);
    Transform shifted(Vec2 way) const; // moves by that much in its own space first
    Transform movedBy(Vec2 way) const { return {a, b, c, d, tx + way.x, ty + way.y}; } // and afterwards

    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    bool flat() const { return a * d == b * c; } // nothing is left to be seen
    Transform inverted() const; // a flat placement (scale 0) inverts to one that maps all to the origin
    // The placement that applies `inner` first and this one after it.
    Transform operator*(const Transform& inner) const;
    Rect bounds(const Rect& area) const; // the upright rectangle around the placed area
};

namespace vec {
double length(Vec2 v);
double distance(Vec2 a, Vec2 b);
double dot(Vec2 a, Vec2 b);
double cross(Vec2 a, Vec2 b);
double angle(Vec2 v);                 // radians, counter-clockwise from the x axis
Vec2 rotated(Vec2 v, double radians); // counter-clockwise
Vec2 truncated(Vec2 v, double longest);
Vec2 direction(Vec2 from, Vec2 to); // length 1, or zero when the points are the same
bool inside(const Polygon& shape, Vec2 p);
}
