/*
 * Builds what a simulation needs for a test: a set of tables and the text of two teams. A TableSet
 * holds its parsed JSON documents in the order of simulation::tableNames, and all functions here
 * rely on that order. A test takes plainTables() or fixtureTables(), may edit single tables
 * through table(), and then hands the set to bound(), which turns it into the form that the
 * simulation reads. The input stays text, just as the simulation takes it.
 */
#include "support_match.h"

#include <stdexcept>

#include "core/files.h"
#include "core/json.h"

namespace {

// Entry i is the text for simulation::tableNames[i], so a change to the order there must be made
// here too. {} stands for a table without rows.
constexpr std::array<std::string_view, 9> plain{
    R"({"101":{"Play_Sequence":"12345"}})",
    R"({})",
    R"({})",
    R"({"300":{"C_effect":1,"PF_effect":1,"SF_effect":1,"SG_effect":1,"PG_effect":1}})",
    R"({})",
    R"({"INIT_PLAYER_HP":{"value":10000},"tacitic_restraint":{"value":0.1},
        "passive_skill_combat_power":{"value":10}})",
    R"({})",
    R"({"300":{"linerate":[1,1],"insiderate":[0.2,0.2,0.2,0.2,0.2],"outsiderate":[0.2,0.2,0.2,0.2,0.2]},
        "total_runoff_statis":{"in":[[101],[101],[101],[101],[101]],"out":[[101],[101],[101],[101],[101]]},
        "COE_ATTACH_FORM":{"value":[1,2,2,3,4]},"COE_REBOUND":{"value":[0.35,0.3,0.15,0.1,0.1]}})",
    R"({})",
};

// Throws with the parser's message, so a typing error in a table ends the test at once and doesn't
// pass for an empty table.
Value parse(std::string_view text)
{
    const json::Parsed parsed = json::parse(text);
    if (!parsed.value)
        throw std::runtime_error(parsed.error);
    return *parsed.value;
}

std::string read(const std::string& name)
{
    return files::readExact(PROJECT_DIR "/tests/match/simulation/fixtures/" + name).value();
}

}

TableSet plainTables()
{
    TableSet tables;
    for (std::size_t i = 0; i < tables.size(); ++i)
        tables[i] = parse(plain[i]);
    // All five positions weigh the base attributes equally, with 1, so no position favours a
    // player.
    const Value weights = Value::record();
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
        weights.set(simulation::attributeNames[key], 1);
    for (int position = 1; position <= 5; ++position)
        table(tables, "battlepower_Sheet1.txt").set(position, weights);
    return tables;
}

// The reference points into the caller's set, so writing through it changes what a later bound()
// sees. A name that isn't in tableNames throws.
Value& table(TableSet& tables, std::string_view file)
{
    for (std::size_t i = 0; i < tables.size(); ++i)
        if (simulation::tableNames[i] == file)
            return tables[i];
    throw std::runtime_error("no such table");
}

std::shared_ptr<const simulation::Tables> bound(const TableSet& tables)
{
    return std::make_shared<const simulation::Tables>(simulation::bindTables(tables));
}

std::string plainInput(int size, const std::function<void(const Value& teams)>& change)
{
    const Value teams = Value::list();
    for (int team = 1; team <= 2; ++team) {
        const Value players = Value::list();
        for (int slot = 1; slot <= size; ++slot) {
            // Team 2, slot 3 becomes 100000 + 200 + 3 = 100203. Ids stay distinct as long as a
            // team has at most 100 players.
            const Value player{{"player_id", 100000 + 100 * team + slot}, {"energy", 10000}};
            for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
                player.set(simulation::attributeNames[key], 100);
            players.push(player);
        }
        teams.push({{"team_id", team}, {"name", "team"}, {"players", players},
            {"tactics", Value::list({Value::list({300, 0, 300, 0}), Value::list({300, 0, 300, 0})})}});
    }
    // An empty function, the default, leaves the teams as they are.
    if (change)
        change(teams);
    return json::write(teams);
}

TableSet fixtureTables()
{
    TableSet tables;
    for (std::size_t i = 0; i < tables.size(); ++i)
        tables[i] = parse(read("tables/" + std::string(simulation::tableNames[i])));
    return tables;
}

std::string fixtureInput()
{
    return read("input.json");
}
