// Stages of the Three-Kingdoms campaign: cities, and strongholds on the roads between two of them.
#pragma once

#include <algorithm>
#include <cmath>

#include "core/value.h"

namespace sanguo_stages {

// The map and the tables name a stronghold by its two cities, 10011005. Messages have another number for it;
// that of a city is the same.
inline double convertStageIdToData(double shown)
{
    return std::floor(shown / 10'000) * 65'536 + std::fmod(shown, 10'000);
}

// How hard a stage is, by the server's list of stages. One that isn't there yet is harder than all that are.
inline double getDifficultOfCity(const Value& stages, double stage)
{
    double hardest = 1;
    for (const Value& other : stages)
        hardest = std::max(hardest, other["stage_difficult"].number(1));
    for (const Value& other : stages)
        if (other["stage_id"].number() == stage)
            return other["stage_difficult"].number(hardest + 1);
    return hardest + 1;
}

// The opponents of a city's three guardians grow with its difficulty, up to this row of their table.
inline constexpr double hardestGuardian = 180;
inline double guardianRow(double difficulty, double guardian)
{
    return std::min(difficulty * 3 - 3 + guardian, hardestGuardian);
}

}
