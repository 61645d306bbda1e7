// What a list says about one picture, or about one part of it, and the kinds of drawing that answer it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "canvas.h"
#include "core/value.h"
#include "style.h"

class Wish {
public:
    Wish(Value wanted, double w, double h)
        : width(w)
        , height(h)
        , fields(std::move(wanted))
    {
    }

    bool has(std::string_view name) const { return fields.has(name); }
    double number(std::string_view name, double otherwise = 0) const
    {
        return fields[name].number(otherwise);
    }
    std::string text(std::string_view name, std::string_view otherwise = "") const
    {
        return fields[name].text(otherwise);
    }
    Colour colour(std::string_view name, std::string_view otherwise) const
    {
        return style::colour(fields[name].text(otherwise));
    }
    Value value(std::string_view name) const { return fields[name]; }

    const double width, height; // the room to draw in, from 0, 0

private:
    Value fields;
};

// The same numbers for the same seed, so that a picture never changes by itself.
class Dice {
public:
    explicit Dice(std::uint64_t seed)
        : state(seed * 0x9e3779b97f4a7c15u + 0x632be59bd9b4e019u)
    {
        next();
    }
    double roll() { return static_cast<double>(next() >> 11) / 9007199254740992.0; } // 0 to below 1
    double between(double low, double high) { return low + (high - low) * roll(); }
    int pick(int count) { return static_cast<int>(roll() * count); }
    bool chance(double share) { return roll() < share; }

private:
    std::uint64_t next()
    {
        state += 0x9e3779b97f4a7c15u;
        std::uint64_t z = state;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
        z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
        return z ^ (z >> 31);
    }
    std::uint64_t state;
};

using Draw = void (*)(Canvas& canvas, const Wish& wish);

struct Kind {
    std::string_view name;
    double width, height; // when the list gives no size
    Draw draw;
};

namespace kinds {

// Each of these is the table of one file of drawers.
std::vector<Kind> controls();
std::vector<Kind> panels();
std::vector<Kind> arenas();
std::vector<Kind> courtyards();
std::vector<Kind> icons();
std::vector<Kind> people();
std::vector<Kind> badges();
std::vector<Kind> figures();
std::vector<Kind> lights();
std::vector<Kind> courts();
std::vector<Kind> town();
std::vector<Kind> buildings();
std::vector<Kind> generals();
std::vector<Kind> cards();
std::vector<Kind> rooms();
std::vector<Kind> maps();

const Kind& find(std::string_view name); // an unknown one is an error that names those there are

// Draws a wish, and on top of it those in its list "on".
void draw(Canvas& canvas, const Wish& wish);

}
