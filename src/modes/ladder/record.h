// The record that the server keeps of the user's way up the back-to-back ladder, "pve.BackToBackInfoRes".
#pragma once

#include "core/value.h"

namespace ladder {

inline constexpr int rounds = 15;

Value record();
bool isRunning(const Value& record);            // a schedule: he has opponents
int currentRound(const Value& record);          // from 1; beyond the last one when he has won them all
Value opponent(const Value& record, int round); // none beyond the last one

// A chest opens with its round, and can be drawn once more. The numbers are those of its animations.
enum class Chest { closed = 1, ready, drawnOnce, done };
Chest chest(const Value& record, int round);

}
