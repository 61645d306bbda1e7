// More names for tables and columns, and look-ups that only scripts and tools use. The game itself needs none
// of them.
#pragma once

#include <array>
#include <string_view>

#include "foundation/data/global_data.h"

namespace global_data {

inline const State::ById& all_data = state.all_data; // by DATA::loadingtips and the like
inline const Value& player_combination_data = state.fields[DATA::player_combination];
inline const Value& rank_pinzhi = state.fields[DATA::rank];
inline const Value& all_language = state.fields[DATA::language];
inline const Value& team_jingying_schedule_team = state.fields[DATA::team_jingying_scheduleteam];
inline Value avatar_data()
{
    return state.fields[DATA::avatar]["1"];
}

// The n-th columns of these lists and of all_player_property_keys belong together.
inline constexpr Keys all_skill_buf_keys{
    "dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block", "speed"};
inline constexpr Keys all_combination_keys{"dunk_bonus", "disturb_bonus", "pass_bonus", "point2_bonus",
    "point3_bonus", "dribble_bonus", "rebound_bonus", "steal_bonus", "block_bonus", "speed_bonus"};
inline constexpr std::array<std::string_view, 0> all_skill_pro_keys{};

}

namespace UserTableManager {

// Lists of rows of gp_player_data, by player id. Each row's item id stands in the field "key".
Value getPlayerToGP();

}
