// What the town at dusk is put together from. It is seen from above a corner: x runs to the lower right, y to
// the lower left, z up.
#pragma once

#include <functional>
#include <string_view>

#include "wish.h"

namespace town {

inline const Colour sunset = colours::fromHex("#ff9a62"), dusk = colours::fromHex("#3a2a7a"),
                    lamp = colours::fromHex("#ffd98a"), lawn = colours::fromHex("#3f9f78"),
                    stone = colours::fromHex("#b9b3d6");

Colour sunny(const Colour& c); // in the last light, and turned away from it
Colour shady(const Colour& c);

struct Point {
    double x, y;
};
Point seen(double x, double y, double z = 0); // in the picture

struct Block {
    double x, y, wide, deep, height; // x and y of its far corner
    Colour colour;
    double z = 0;
};

// Draws around the point 0, 0 of the ground.
class Site {
public:
    enum class Signs : bool { hidden, lit };

    // Snow lies on the ground, on roofs and trees.
    explicit Site(Canvas& c, bool snowy = false, Signs ownSigns = Signs::lit)
        : canvas(c)
        , isSnowy(snowy)
        , signs(ownSigns)
    {
    }

    void ground(double x, double y, double wide, double deep, const Colour& colour);
    void block(const Block& b);
    // Draws on the face that looks to the lower left (along x) or lower right (along y); 0, 0 is its upper
    // left corner.
    void left(const Block& b, const std::function<void()>& draw);
    void right(const Block& b, const std::function<void()>& draw);
    // On the ground or on a flat roof, as if it were seen from straight above.
    void flat(double x, double y, double z, const std::function<void()>& draw);

    void windows(double x, double y, double width, double height, int columns, int rows, Dice& dice,
        double lit = 0.75);
    void door(double x, double y, double width, double height);
    void drum(double x, double y, double radius, double z, double height, const Colour& colour);
    void dome(double x, double y, double radius, double z, double height, const Colour& colour);

    // A sign that shines in the evening, turned to the viewer.
    void sign(Point at, std::string_view icon, double size, const Colour& colour,
        const Colour& second = colours::white);
    void tree(double x, double y, double size);
    void islet(double radius);                      // of rock and sand, in the sea
    void court(double z, double wide, double deep); // for basketball, with both its hoops
    void flag(Point at, double height, const Colour& colour);
    void floodlight(Point foot, double height);

    Canvas& canvas;

private:
    Colour fromAbove(const Colour& colour, double covered = 0.85) const; // what the snow leaves of it
    void quad(Point a, Point b, Point c, Point d);
    void face(Point origin, double rise, const std::function<void()>& draw);

    const bool isSnowy;
    const Signs signs;
};

}
