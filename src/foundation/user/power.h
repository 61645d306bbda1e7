// How strong players and lineups are, in whole numbers.
#pragma once

#include <string_view>
#include <vector>

#include "core/value.h"

namespace Global_Config {

double getPlayerZhanDouLi(const Value& id, const Value& role = {}); // without a role: of the user's player
double getTeamZhanDouLi(const std::vector<Value>& players); // starters first; those on the bench count half
double getTeamZhanDouLi(std::string_view teamType = "kTeamAttack");

// An attribute of a player who isn't the user's, by his row in the table of players.
double getPlayerPopValue(const Value& card, std::string_view attribute, double level, int stars);

}
