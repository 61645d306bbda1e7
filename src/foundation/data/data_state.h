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
    ById fields;                             // what global_data::player_data and the like refer to
    std::array<Value, 7> all_formation_data; // 1 to 6
    Value player_only_data;
    Value player_general_mapping_data;
    std::shared_ptr<const simulation::Tables> matchTables;
    Value schedule, eliteSchedule; // loaded when first asked for
    Value game_servers;            // set by the login; carry it over when you reload the tables
};

extern State state;

}
