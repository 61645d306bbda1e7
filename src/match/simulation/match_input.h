// Reads a match input: the two teams as the game or its server describes them, in JSON.
#pragma once

#include <array>
#include <stdexcept>
#include <string>

#include "core/value.h"
#include "match/simulation/records.h"
#include "match/simulation/tables.h"

namespace simulation {

// Says which field of which player is wrong.
class InputError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct MatchInput {
    std::array<Team, 2> teams;
    // Only handed on to the report.
    std::array<Value, 2> teamIds;
    std::array<Value, 2> teamNames;
    std::array<Value, 2> tactics;
    std::array<Value, 2> junshiSkills;
};

MatchInput readMatchInput(const std::string& text, const Tables& tables);

}
