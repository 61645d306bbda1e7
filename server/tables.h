// The game's design tables, with all prices, steps and chances. A table is read from the asset package when
// it is first asked for; the servers of a process share them, and so have the same package.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/value.h"
#include "match/simulation/tables.h"

namespace server {

// Its rows by id, under the name that the game has for it: table("item")[403001]["GOLD"]. Rows are for
// reading.
Value table(std::string_view name);
// In a season some tables are others (game_config::season).
void usePackage(const std::string& folder, std::string_view season);

// Those that decide matches.
std::shared_ptr<const simulation::Tables> matchTables();

// A number that the designers have set, from the table `initial`.
double setting(std::string_view name);

// What the next purchases cost together, from a table of prices by the purchase's number.
int price(std::string_view prices, int made, int count = 1);

// Tables name things and their amounts in two columns, as lists or as texts ("9,406023" and "60,3"). As a
// list of {res_id, res_val}.
Value amounts(const Value& ids, const Value& counts);

}
