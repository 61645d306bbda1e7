// All that the loaded design tables consist of, so that loading them anew is one assignment.
#pragma once

#include <array>
#include <memory>

#include "core/value.h"
#include "foundation/data/table_files.h"

namespace simulation {
struct Tables;
}

namespace global_data {

struct State {
    using ById = std::array<Value, tableFiles.size() + 1>; // ids count from 1

    bool loaded = false;
    ById all_data;                           // a table that could not be loaded is nothing
    ById fields;                             // the same ones under their names; playerlist_pve ends there
    std::array<Value, 7> all_formation_data; // 1 to 6
    Value avatar_data;
    Value player_only_data;
    Value player_general_mapping_data;
    std::shared_ptr<const simulation::Tables> matchTables;
    Value schedule, eliteSchedule; // loaded when first asked for
    Value game_servers;            // kept here by the login; who reloads the tables carries it over
};

extern State state;

}
