// What a match remembers: the players and teams that it works on, and the report that it writes, one
// record for each turn.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/value.h"
#include "match/simulation/attributes.h"
#include "match/simulation/short_list.h"
#include "match/simulation/tables.h"

namespace simulation {

inline constexpr std::size_t mostPlayers = 10; // in a team
inline constexpr int quarterCount = 4;
inline constexpr int usualQuarterTurns = 30;

struct LearntSkill {
    int id = 0;
    double level = 0;
    double power = 0; // its part of the player's battle power
    PassiveSkill::Rule rule;
    double chance = 0; // these two at its level
    std::span<const SkillEffect> effects;
};

struct ActiveSkillState {
    std::optional<int> id;
    std::optional<double> level;
    const ActiveSkill* row = nullptr;     // there is one for every id
    std::span<const SkillEffect> effects; // at its level
    double bonus = 1;                     // of the latest cast
    double ready = 0;                     // the turn from which on it can be cast again
    // Himself and team-mates of the same player id and skill, as in ActingSkills.
    std::uint32_t holders = 0;
};

// Whose skills act on a player, by the casters' numbers in the match.
struct ActingSkills {
    std::uint32_t casters = 0;                 // one bit each, the lowest for number 0
    std::array<double, 2 * mostPlayers> end{}; // the turn in which it acts no more
};

struct Player {
    int playerId = 0;
    int teamIndex = 0;
    int oriSlot = 0; // where the player started
    int subSlot = 0; // where on the bench the last automatic substitution found him
    const PowerWeights* powerWeights = nullptr; // of his position

    AttributeValues values; // now: with equipment, auras and tactics
    AttributeValues baseProperty;
    AttributeValues equipPlus;
    AttributeValues tmpProperty; // for the current turn only

    double energy = 0; // percent
    double maxEnergy = 0;
    double energyFactor = 0; // belongs to `energy`
    double shift2 = 1;
    double shift3 = 1;
    double insideAttackDunkProb = 0;
    double outsideAttack3PointProb = 0;
    double power = 0;

    std::vector<LearntSkill> passiveSkills;
    ActiveSkillState activeSkill;
    ActingSkills acting;

    std::size_t number() const { return std::size_t(teamIndex - 1) * mostPlayers + std::size_t(oriSlot - 1); }
    void resetValues()
    {
        for (std::size_t key = 0; key < attributeCount; ++key)
            values[key] = baseProperty[key] + equipPlus[key];
    }
};

struct TacticChoice {
    int offence = 0;
    double offenceLevel = 0; // serves the defence tactic too
    int defence = 0;
};

struct Team {
    Team() = default;
    Team(Team&&) = default; // `players` points into `roster`, so there are no copies
    Team& operator=(Team&&) = default;

    std::vector<Player> roster;          // in starting order; never grows during a match
    std::vector<Player*> players;        // by slot: C, PF, SF, SG, PG, then the bench
    std::array<TacticChoice, 2> tactics; // by half
    FiveNumbers positionBufs{};          // percent
    double power = 0;

    // Who is in a slot, counted from 1. Throws when nobody can be there.
    Player*& seat(int slot)
    {
        if (slot < 1 || slot > int(players.size()))
            throw std::out_of_range("nobody in slot " + std::to_string(slot));
        return players[std::size_t(slot) - 1];
    }
    Player& at(int slot) { return *seat(slot); }
};

// The strategist skill in force for a team.
struct StrategistState {
    AttributeValues values;
    double duration = 0;
    double cooldown = 0;
};

// The report.

struct PassiveTrigger {
    int event = 0;
    int team = 0;
    int slot = 0;
    int skillId = 0;
};

struct ActiveCast {
    int pos = 0;
    int skillId = 0;
    bool manuel = false; // made by the user
};
using ActiveCasts = std::array<ShortList<ActiveCast, 2>, 2>; // by team

struct Substitution {
    int out = 0;
    int in = 0;
};
using Pairs = ShortList<Substitution, 3>;
using Substitutions = std::array<Pairs, 2>; // by team, in order

enum class FailId : int { none, steal, block, offensiveRebound, defensiveRebound };

inline constexpr int dunkScore = -2; // what stands for the two points of a dunk

struct TurnRecord {
    int turnCnt = 0;
    int pos = 0;      // the shooter's slot
    int runoff = 0;   // the set play
    int expScore = 0; // what the shot is worth: 2, 3 or dunkScore
    int score = 0;    // what it brought, spelt in the same way
    FailId failId = FailId::none;
    int failRelPos = -1;
    std::optional<int> expScore2;                // of a putback
    std::optional<int> failRelPos2;              // who takes the rebound after it
    ShortList<PassiveTrigger, 4> skillTriggered; // in firing order
    ActiveCasts activeSkillTriggered;
    std::optional<Substitutions> subs;
};

struct ReportPlayer {
    int playerId = 0;
    double energy = 0; // percent, at the start
    double maxEnergy = 0;
    std::optional<int> skillId;
    std::optional<double> skillLevel;
};

// The user has called on his strategist after this turn was decided. Casts throw its shot again, so it
// matters which of them came before.
struct StrategistCall {
    int turnCnt = 0;
    int castsBefore = 0; // of the user's in this turn
};

struct MatchReport {
    std::array<std::vector<ReportPlayer>, 2> reportPlayers;
    // Handed on from the match input as they are.
    std::array<Value, 2> teamIds;
    std::array<Value, 2> teamNames;
    std::array<Value, 2> tactics;
    std::array<Value, 2> junshiSkills;

    int attackTeamIndex = 0; // who attacks first in quarters 1 and 3
    std::array<int, 2> scores{};
    std::vector<TurnRecord> turns;
    std::vector<StrategistCall> strategistCalls; // only what is submitted of the report names them
    std::string inputData;
    double seed = 0;
};

// Who attacks in a turn, which is counted from 1: 0 for the first team, 1 for the second.
inline int attackingTeam(const MatchReport& report, int turn)
{
    const int quarter = (turn - 1) / usualQuarterTurns + 1;
    return (report.attackTeamIndex + turn + (quarter + 1) % 2) % 2;
}

}
