// Describes the match that is about to be played: both teams, as the simulation and the server read them.
#pragma once

#include <string>

#include "core/value.h"

namespace match_screens {

struct PreparedMatch {
    std::string simulated; // the match input that decides the match
    std::string submitted; // the one that goes to the server with the result
    int sanguoPitch = 10;  // the court's design, in a Three-Kingdoms match
};

// For a match that the client decides. The entry is the record with which scene_mode::battle opens:
//
//     const PreparedMatch prepared = prepareMatch(entry);
//     match_report::beginMatch(prepared.simulated).step(true);
//
// Everything else comes from the tables and from what the server has told, above all in its reply to the
// mode's begin request. Throws std::runtime_error, with a text for the log, when it lacks something that
// decides who plays.
PreparedMatch prepareMatch(const Value& entry);

}
