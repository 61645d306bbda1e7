// The weekly trials: an inner and an outer line of matches, each with a lineup of its own.
#include <algorithm>

#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int innerLine = 4;

std::string_view lineupOf(const Value& trial)
{
    // Each type but 4 counts as the outer line, so a further type in the table would be played
    // with kTeamWMOuter.
    return trial["type"] == Value(innerLine) ? "kTeamWMInner" : "kTeamWMOuter";
}

Value battlesToday(const User& user)
{
    return begun(user.today(), "trials", Value::record());
}

// Which lines are open goes by the day of the week.
bool isOpen(const User& user, const Value& line)
{
    constexpr int daysInWeek = 7, aSunday = 3; // the fourth of January 1970
    // Day 0 is the first of January 1970, a Thursday. So day 3 gives weekday 0, and day 12 gives 9
    // % 7 = 2, a Tuesday. Lists count from 1, hence Tuesday's lines are the third entry.
    const int weekday = (user.world.clock.today() - aSunday) % daysInWeek;
    const Value open = user.world["wematch"]["open_from_sunday"].at(std::size_t(weekday) + 1);
    return std::find(open.begin(), open.end(), line) != open.end();
}

Value showLines(const User& user, const Value&)
{
    const Value lines = Value::list();
    for (const Value& row : table("week_time")) {
        const Value line = row["type"];
        lines.push({{"battle_type", line}, {"status", isOpen(user, line) ? 1 : 0},
            {"battle_cnt", battlesToday(user)[line].integer()}});
    }
    return {{"data_list", lines}};
}

Value begin(const User& user, const Value& request)
{
    const Value trial = require(table("week_match")[request["id"]], Refusal::noSuchStage),
                line = trial["type"];
    require(isOpen(user, line), Refusal::trialIsClosed);
    require(user.info()["level"].number() >= trial["unlock"].number(), Refusal::userLevelTooLow);
    const int battles = battlesToday(user)[line].integer();
    // This has to be asked before beginMatch, which makes a new match the one under way. A trial
    // that was begun and has no answer yet may be begun again: it needs no free place in the day's
    // count and no second payment.
    const bool isPaid = isUnderWay(user, "trial", request["id"]);
    require(isPaid || battles < find(table("week_time"), "type", line.number())["times"].integer(),
        Refusal::noTrialsLeftToday);

    // The team is put together before tire lowers the energies, so the match is played with those
    // that the players came with.
    const Value reply = beginMatch(user, "trial", request["id"], ownTeam(user, lineupOf(trial)),
        clubTeam(user.world, trial["team_configuration1"], match_teams::trialOpposition(trial), trial));
    if (isPaid)
        return reply;
    user.pay(id::actionPoints, trial["move_cost"].integer());
    tire(user, lineupOf(trial));
    battlesToday(user).set(line.number(), battles + 1);
    return reply;
}

// These rewards are told as plain amounts.
Value settle(const User& user, const Value& id, const Score& score)
{
    if (!score.won())
        return Value::record();
    const Value trial = table("week_match")[id];
    Winnings won{.userExperience = trial["move_cost"].integer(), .roleExperience = roleExperience(trial)};
    won.add(trial["item01"], trial["item01_num"].integer());
    won.add(trial["item02"], trial["item02_num"].integer());
    won.add(thingOf(user.world, trial["bag01"]));
    // From here on the items are those that give reports back, and the reply tells these. The
    // experience is added to a copy, so that won.items stays a list of things only.
    won = give(user, won, lineupOf(trial));
    const Value told = won.items.copy();
    told.push({{"res_id", id::userExperience}, {"res_val", won.userExperience}});
    told.push({{"res_id", id::playerExperience}, {"res_val", won.roleExperience}});
    return {{"data_list", told}};
}

const Handlers handlers{
    {"wematch.WEMatchInfoReq", showLines},
    {"wematch.BattleBeginReq", begin},
    {"wematch.BattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "trial", request["battle_report"], settle);
        }},
};

}

}
