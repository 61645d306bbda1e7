// What the screens for tactics know of those that the club owns. Replies change the records wherever the user
// is (protocol/user_branches.cpp): the screens only show them.
#pragma once

#include <cstddef>

#include "core/value.h"
#include "engine/widgets/bars.h"

namespace skills {

Value tactic(int id);   // nothing when the club doesn't own it
int tacticInTraining(); // only one is; 0 for none

// The players of a training are listed from the point guard to the centre, the places of a lineup the other
// way.
std::size_t trainingPlace(std::size_t trainee); // both from 0

bool isHighest(const Value& tactic); // there is no further level

// Up to the next level; a level that the tables don't know is an empty bar.
double progress(const Value& experience, const Value& needed); // percent
void showExperience(Widget& label, LoadingBar& bar, const Value& tactic);

}
