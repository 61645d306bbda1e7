// A piece of equipment and the player who wears it, or could.
#pragma once

#include <string_view>

#include "core/value.h"

namespace players {

// Whether it is made for one of his positions. Both are told by their rows in the tables.
bool suits(const Value& equipment, const Value& card);

// What it adds to one of his attributes, as strengthened and refined as it is.
double addedBy(const Value& piece, std::string_view attribute);

}
