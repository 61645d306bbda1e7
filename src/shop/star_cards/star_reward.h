// What a place in the ranking of the limited draws brings, in words.
#pragma once

#include "core/value.h"
#include "engine/widgets/text_label.h"

// Ids, names and counts are lists with commas. Up to three things stand on two lines: the label's own words,
// and copies of it.
void showStarReward(TextLabel& label, const Value& ids, const Value& names, const Value& counts);
