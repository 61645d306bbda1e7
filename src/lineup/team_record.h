// The user's lineups. He sets one for each kind of match: ten places, starters first, and four tactics. The
// back-to-back ladder also has copies of his players, who don't recover while it lasts.
#pragma once

#include <string_view>
#include <vector>

#include "core/value.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"

namespace lineup {

inline constexpr std::size_t starters = 5, places = 10; // each half: C, PF, SF, SG, PG

std::string_view title(std::string_view type); // "进攻阵容"

// As the server has last told, for the ladder too. What isn't there reads as nothing.
Value team(std::string_view type);    // role_info_vec with 0 for an empty place, tactics_info_vec
Value players(std::string_view type); // a list of all his cards
Value player(std::string_view type, const Value& id);
std::vector<Value> lineUp(std::string_view type);        // who stands on the ten places; none on an empty one
std::vector<Value> strongestFirst(const Value& players); // those of these cards who can play
bool plays(const Role& player, std::size_t place);       // its position is one of his; counted from 0

double power(const std::vector<Value>& players); // of ten places: substitutes count half
double salaries(const std::vector<Value>& players);
double missingEnergy(const std::vector<Value>& players); // of those who may drink
double salaryCap();

}
