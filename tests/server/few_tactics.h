// A club that knows five tactics only, and those a little: what some tests choose from and train.
#pragma once

#include "server/user.h"

// What begins a tactic's training: five of the grown club who play where this puts them.
inline Value training(int tactic = 101)
{
    return {{"tactics_id", tactic}, {"pg", 100107}, {"sg", 100083}, {"sf", 100008}, {"pf", 100173},
        {"c", 100013}};
}

inline void knowFewTactics(const server::User& user)
{
    user["tactics"].set("tactics_info_vec",
        Value::list({{{"tactics_id", 101}, {"level", 3}, {"tactics_exp", 120}},
            {{"tactics_id", 102}, {"level", 2}, {"tactics_exp", 40}}, {{"tactics_id", 103}, {"level", 2}},
            {{"tactics_id", 201}, {"level", 2}, {"tactics_exp", 75}},
            {{"tactics_id", 202}, {"level", 1}, {"tactics_exp", 10}}}));
}
