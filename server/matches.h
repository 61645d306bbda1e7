// Matches: what the teams are like, who wins, what it brings, and that each match counts once.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "foundation/data/match_teams.h"
#include "server/user.h"

namespace server {

// --- teams, as match inputs describe them
Value ownTeam(const User& user, std::string_view lineup = "kTeamAttack");
Value ownTeam(const User& user, const Value& lineup, const Value& roles); // where they have other energies
// The club of a stage, which is a row of the mode's table.
Value clubTeam(World& world, const Value& club, const match_teams::Opposition& match, const Value& stage);
Value computerTeam(const Value& team, const Value& name, const Value& club, const Value& stage);
match_teams::Source teamSource(World& world);

// Others against whom the user plays: users of this server, and those of the file start/world/rival.json.
struct Rival {
    Value info; // as rankings and searches tell of him
    Value team; // his defence
};
Rival rival(World& world, const Value& userId);
Value publicInfo(const User& user);   // what others are told of him, without his own business, as his money
int teamPower(const User& user);      // of the team with which he attacks, as he reads it himself
Value rivals(World& world);           // what is told of those from the file
Value rivalsByStrength(World& world); // the weakest first
Value anyRivals(World& world, std::size_t count); // what rankings and searches tell of so many, all different
Value equalRivals(const User& user, std::size_t count); // the same, of those about as strong as he is
Value knownRival(World& world, const Value& userId);    // what is told of one from the file, or nothing
Value rivalRoles(const Value& info);                    // his players
// So many users of this server, if there are, each as often as the next. Not the one who asks.
std::vector<User> anyOthers(
    const User& user, std::size_t most, const std::function<bool(const User& other)>& mayBeMet);
// Only who was found in the last search can be attacked: his entry in the targets that it told of.
Value foundTarget(const Value& targets, const Value& userId);

// --- the outcome
struct Score {
    int own = 0, other = 0;

    bool won() const { return own > other; }
    int stars() const; // 1 to 3 for a win, by its margin
};

// He has begun this match, and paid for it, and it hasn't ended. So it can be begun again, since the answer
// may have got lost, but takes nothing more.
bool isUnderWay(const User& user, std::string_view mode, const Value& stage);

// A match that the user plays on his device: he is told the teams and the seed. `stage` is what the mode
// wants to know when the match has ended. One that is under way is told again, unless his team is another now
// or its end was refused: then it is made anew.
Value beginMatch(
    const User& user, std::string_view mode, const Value& stage, const Value& own, const Value& other);

// Replays his report, refuses one that doesn't hold, and lets the mode settle the match. That happens once:
// who asks again, since the answer got lost, gets the same answer.
using Settle = Value (*)(const User& user, const Value& stage, const Score& score);
Value endMatch(const User& user, std::string_view mode, const Value& battleReport, Settle settle);
void spoilMatch(const User& user); // its end was refused

// A match that is decided here. The first team is that of who has asked for it.
struct Decided {
    Score score;
    std::string report; // for the court
};
Decided decideMatch(World& world, const Value& first, const Value& second);

// What lists of past matches tell of each, beside what is the mode's own.
Value battleRecord(World& world, const Value& rivalInfo, bool won);

// Those that a user can look at again. Requests name one by its row in the list that he was last told, and
// others may have attacked him since.
class PastMatches {
public:
    PastMatches(const User& user, std::string_view package, std::string_view name);

    void remember(const Value& record, const Decided& match) const;
    Value tell() const;                  // their records, the newest first
    Value inRow(const Value& row) const; // {record, report}; counted from 0

private:
    const Value package, matches;
    const std::string newestTold; // a field of the package: the number of the match in the first row
};

// --- what a match costs and brings
void tire(const User& user, std::string_view lineup = "kTeamAttack");

struct Winnings {
    int gold = 0, prestige = 0, userExperience = 0;
    double roleExperience = 0;   // for each player of the lineup
    Value items = Value::list(); // {res_id, res_val}

    void add(const Value& id, int count = 1); // nothing for 0, which tables have where there is nothing
};
double roleExperience(const Value& stage);         // of a won match
Value thingOf(World& world, const Value& package); // one of those in a drop package
bool isLucky(World& world, const Value& percent);
// Gives them to the user and his lineup, and tells what has come: equipment for which he has no place is
// lost.
[[nodiscard]] Winnings give(const User& user, Winnings winnings, std::string_view lineup = "kTeamAttack");
Value settlement(const Winnings& winnings, int stars); // the settlement_info that tells of them
Value settled(const User& user, const Winnings& winnings, const Score& score); // gives them and tells of them
Value rewardBox(const User& user); // who beats others may open one; gives him the item in it

}
