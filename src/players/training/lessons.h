// The lessons that players take. A tier has four, and then the breakthrough that leads to the next one.
#pragma once

#include <array>
#include <vector>

#include "core/value.h"
#include "foundation/user/role.h"

namespace lessons {

inline constexpr int parts = 4, breakthrough = 5; // the breakthrough counts as the fifth lesson
inline constexpr int highestTier = 10;

struct Tier {
    int number = 1;
    std::array<bool, 5> done{}; // by part, from 0

    int lessonsDone() const; // without the breakthrough
    bool isComplete() const { return lessonsDone() == parts; }
};
Tier tierOf(const Role& role);

Value idOf(const Value& card, int part, int tier); // `card` is the player's row: positions have their own
Value row(const Value& lesson);                    // of the table of lessons

struct Material {
    Value id;
    double needed, held;
};
std::vector<Material> materials(const Value& row);
void consume(const Value& row); // what it takes is gone from what is kept

bool isReady(const Value& row, const Role& role); // he can take it, if the user has the gold

}
