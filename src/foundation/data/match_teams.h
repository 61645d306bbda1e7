// Teams as match inputs describe them: players with their attributes, equipment and skills, and the tactics.
// The game and its server describe them alike, each from its own copy of the design tables.
#pragma once

#include <string_view>
#include <vector>

#include "core/value.h"

namespace match_teams {

struct Source {
    Value players;         // these four are tables, by id
    Value campaignPlayers; // who isn't among the others; nothing when they have joined them
    Value clubs, equipment;
    Value badgeBonuses;    // what each badge of a most valuable player adds to his attributes
    Value badgeHolders;    // as user.GetEastWestMvpInfoRes tells of them
    double fullEnergy = 0; // of a player
    // What strengthening and refining make of god equipment, by its grade, and what superstar levels add to a
    // player. Only the server's descriptions know of these.
    Value godStrength{}, godRefinement{}, superstars{};

    Value card(const Value& player) const;
};

// What a match says of its computer team. What it doesn't say is nothing.
struct Opposition {
    Value coefficient; // percent of the players' attributes
    Value talentLevel, skillLevel;
    Value offence, defence, tacticsLevel;
    double level = 1;        // of the players; that on their cards is the first
    bool usesSkills = false; // those that the club's players have
    bool tires = true;
};
Opposition opposition(const Value& stage);
Opposition trialOpposition(const Value& stage); // the weekly trials spell their columns otherwise

// Each gives `players`, `tactics` and `junshiSkill`; name and team_id are for the caller. They throw
// std::runtime_error when one of the first five players is missing. An empty place on the bench, before the
// last player there, has the player_id 0.
Value userTeam(const Value& lineup, const Value& roles, const Value& skills, const Source& source);
Value computerTeam(const Value& club, const Opposition& match, const Source& source);
Value allStarTeam(const Value& stars, const Opposition& match, const Source& source);

Value player(const Value& id, const Source& source); // as on his card; nothing when he has none
Value tactics(const Opposition& match);

// What a piece of ordinary equipment, told by its row, adds to an attribute. Matches count one column for
// what a level brings, whichever attribute it is; screens name that of the attribute.
double addedBy(
    const Value& row, double level, std::string_view attribute, std::string_view perLevel = "value");
// And a piece of god equipment, as strengthened and refined as it is, by the two tables for that.
bool isGodEquipment(const Value& row);
double addedByGodPiece(const Value& piece, const Value& row, std::string_view attribute,
    const Value& strengths, const Value& refinements);

// The badges that a player holds.
std::vector<int> badges(const Value& player, const Value& holders);

// How far he has come in training, by the lessons that he has taken: the tier that his frame shows.
int trainingTier(const Value& lessons);

// Logos and courts are numbered like the 30 clubs, whatever number a team goes by.
int clubNumber(double team);

}
