// Who a player is, as screens that speak of his fragments begin.
#pragma once

#include <string>

#include "engine/stage/node.h"

namespace players {

// His portrait with so many stars, his name and positions, and the general whose skill belongs to him.
void introduce(const Node& screen, const Value& player, int stars);

std::string skillName(const Value& skill); // with its general's; its row in the table, or nothing

}
