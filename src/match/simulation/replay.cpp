/*
 * Turns a parsed report into the decisions to play again. readReplay goes through the turns first,
 * taking casts and substitutions from each, and then spreads the strategist calls, which the
 * report lists apart, over those turns by number. Slots and turn numbers both pass through slot(),
 * where 0 stands for unusable input.
 */
#include "match/simulation/replay.h"

#include <cmath>
#include <limits>
#include <stdexcept>

namespace simulation {

namespace {

constexpr int nobody = 0;

std::optional<double> number(const Value& value)
{
    return value.kind() == Value::Kind::number ? std::optional(value.number()) : std::nullopt;
}

// Text, 0, -1 and 2.5 all give `nobody`. The upper limit is tested before the cast, since int(3e9)
// would be undefined.
int slot(const Value& value)
{
    const std::optional<double> read = number(value);
    constexpr double most = std::numeric_limits<int>::max();
    return read && *read == std::trunc(*read) && *read >= 1 && *read <= most ? int(*read) : nobody;
}

std::optional<ActiveCasts> readCasts(const Value& lists)
{
    ActiveCasts casts;
    for (std::size_t team = 0; team < 2; ++team) {
        const Value list = lists.at(team + 1);
        // One missing list voids the casts of both teams, even those already read; an empty list
        // is a valid answer.
        if (list.isNone())
            return std::nullopt;
        for (const Value& cast : list)
            casts[team].push_back({slot(cast["pos"]), cast["skill_id"].integer(), cast["manuel"].truth()});
    }
    return casts;
}

// Calls in turns that the report doesn't have are left out.
void readStrategistCalls(const Value& calls, std::vector<ReplayTurn>& turns)
{
    for (const Value& call : calls)
        if (const auto turn = std::size_t(slot(call["turn_cnt"])); turn >= 1 && turn <= turns.size())
            turns[turn - 1].strategistCalls.push_back(call["casts_before"].integer());
}

Substitutions readSubstitutions(const Value& lists)
{
    Substitutions pairs;
    for (std::size_t team = 0; team < 2; ++team)
        for (const Value& pair : lists.at(team + 1))
            pairs[team].push_back({slot(pair.at(1)), slot(pair.at(2))});
    return pairs;
}

}

const ReplayTurn& Replay::turn(int number) const
{
    if (number > int(turns.size()))
        throw std::out_of_range("the report has no turn " + std::to_string(number));
    return turns[std::size_t(number) - 1];
}

Replay readReplay(const Value& report)
{
    Replay replay;
    replay.seed = number(report["input_randome_seed"]);
    const Value scores = report["scores"];
    const std::optional<double> first = number(scores.at(1));
    const std::optional<double> second = number(scores.at(2));
    if (first && second)
        replay.scores = {*first, *second};
    for (const Value& turn : report["turns"])
        replay.turns.push_back(
            {readCasts(turn["activeSkill_triggered"]), readSubstitutions(turn["subs"]), {}});
    // Comes after the loop, because a call is dropped when its turn isn't in `turns` yet.
    readStrategistCalls(report["junshiSkill_triggered"], replay.turns);
    return replay;
}

}
