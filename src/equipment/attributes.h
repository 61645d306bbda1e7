// How strengthening works for ordinary equipment. A piece is the record that the server tells of it; a row is
// that of its kind in the table `equip`.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace equipment {

Value rowOf(const Value& piece);
Value rowOfKind(const Value& id); // a fragment counts as the piece that it belongs to
bool isWorn(const Value& piece);
bool isExchangeable(const Value& piece); // it is exchanged for others, and never strengthened
std::size_t placeOf(const Value& pieces, const Value& id); // of the piece with that id, 0 when it isn't there

int highestLevel(const Value& row);
int strengtheningCost(const Value& row, int level); // in gold, from that level on to the next

// Strengthening uses up another piece of the same kind that nobody wears, and gains its levels too: the least
// strengthened one. Nothing when there is none but such as are too good for that.
Value materialFor(const Value& piece);

// What the piece gives now, and what it will when it has gained so many levels.
struct AttributeLine {
    std::string_view name;
    double now;
    std::optional<double> next; // none at the highest level
};
std::vector<AttributeLine> attributeLines(const Value& row, int level, int gain);

double sellingPrice(const Value& piece);

}
