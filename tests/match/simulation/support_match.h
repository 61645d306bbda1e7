// Matches to test with: plain tables and teams that a test changes where it matters, and the fixture's
// match with ten skilled players a side.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "core/value.h"
#include "match/simulation/simulation.h"

using TableSet = std::array<Value, simulation::tableNames.size()>;

// Everybody is as good as the others, nobody has a skill, and tactic 300 changes nothing.
TableSet plainTables();
Value& table(TableSet& tables, std::string_view file);
std::shared_ptr<const simulation::Tables> bound(const TableSet& tables);

// Two teams of `size`; change() may edit the document before it becomes text.
std::string plainInput(int size = 10, const std::function<void(const Value& teams)>& change = {});

TableSet fixtureTables();
std::string fixtureInput();
