// Stages of the Three-Kingdoms campaign: cities with three guardians each, and strongholds with one on the
// roads between two of them.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <string_view>

#include "core/text.h"
#include "core/value.h"

namespace sanguo_stages {

inline constexpr int firstStronghold = 10'001; // messages number cities below it
inline constexpr int guardians = 3;            // of a city
inline constexpr int dailyTries = 3;           // against each guardian

// The map and the tables name a stronghold by its two cities, 10011005. Messages have another number for it;
// that of a city is the same.
inline constexpr int perCity = 65'536;
inline double convertStageIdToData(double shown)
{
    return std::floor(shown / 10'000) * perCity + std::fmod(shown, 10'000);
}

inline std::string convertDataToStageId(double stage)
{
    const std::string last = text::number(std::fmod(stage, perCity));
    return stage < firstStronghold ? last : text::number(std::floor(stage / perCity)) + last;
}

// Where a stronghold lies. Its number begins with the smaller city.
struct Road {
    int from, to;
};
inline Road roadOf(int stronghold)
{
    return {stronghold / perCity, stronghold % perCity};
}
inline int strongholdOn(Road road)
{
    return std::min(road.from, road.to) * perCity + std::max(road.from, road.to);
}

// Of the city that is unlocked next, and of every stage that has no difficulty yet.
inline double nextDifficulty(const Value& stages)
{
    double hardest = 1;
    for (const Value& stage : stages)
        hardest = std::max(hardest, stage["stage_difficult"].number(1));
    return hardest + 1;
}

// How hard a stage is. One that isn't in the list yet is harder than all that are.
inline double getDifficultOfCity(const Value& stages, double stage)
{
    for (const Value& other : stages)
        if (other["stage_id"].number() == stage)
            return other["stage_difficult"].number(nextDifficulty(stages));
    return nextDifficulty(stages);
}

// The stages as the campaign's map has revealed them are kept under this name. By their difficulties the
// match is played.
inline constexpr std::string_view revealed = "sanguo_revealed_stages";

// The opponents of a city's three guardians grow with its difficulty, up to this row of their table.
inline constexpr double hardestGuardian = 180;
inline double guardianRow(double difficulty, double guardian)
{
    return std::min(difficulty * 3 - 3 + guardian, hardestGuardian);
}

// In prestige, for unlocking a city at a difficulty that the table has no price for.
inline constexpr double priceBeyondTable = 199;

// Today's tries are counted for all guardians in the digits of one number, hundreds for the first; those that
// were bought in its bytes.
inline int tryWeight(int guardian)
{
    return std::array{100, 10, 1}.at(std::size_t(guardian - 1));
}
inline int triesMade(const Value& stage, int guardian)
{
    return stage["stage_action_count"].integer() / tryWeight(guardian) % 10;
}
inline int triesBought(const Value& stage, int guardian)
{
    return stage["stage_buy"].integer() >> (guardians - guardian) * 8 & 255;
}

}
