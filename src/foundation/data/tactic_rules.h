// What a tactic is good for. Tactics are told by their rows in the table all_tactics.
#pragma once

#include <string_view>
#include <vector>

#include "core/value.h"

namespace tactic_rules {

// How well a position ("PG") plays it at the tactic's level: 1 is as without it.
double effect(const Value& tactic, std::string_view position, double level);

// Tactics of the other side that neither counter this one nor are countered by it.
std::vector<Value> neutral(const Value& tactic);

bool isBeginners(const Value& id); // teams play these before they learn any

}
