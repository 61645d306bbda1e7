// God equipment and the pieces that it is made of: which ones there are, and what the user holds of them as
// the server has last told.
#pragma once

#include <string>
#include <vector>

#include "core/value.h"

namespace snatch {

Value centre();          // {search_count, buy_count, protect_end_time, god_equip_list}
int triesLeft();         // never below 0, as a late server may tell
std::string triesText(); // "9/15"

std::vector<int> piecesOf(const Value& equipment);
int countOf(int piece);

// In the order of their ids. Those of three pieces are always there, larger ones once a piece has been held.
std::vector<int> offeredEquipment();

}
