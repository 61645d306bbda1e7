// A club that knows five tactics only, and those a little: what some tests choose from and train.
#pragma once

#include "server/user.h"

inline void knowFewTactics(const server::User& user)
{
    user["tactics"].set("tactics_info_vec",
        Value::list({{{"tactics_id", 101}, {"level", 3}, {"tactics_exp", 120}},
            {{"tactics_id", 102}, {"level", 2}, {"tactics_exp", 40}}, {{"tactics_id", 103}, {"level", 2}},
            {{"tactics_id", 201}, {"level", 2}, {"tactics_exp", 75}},
            {{"tactics_id", 202}, {"level", 1}, {"tactics_exp", 10}}}));
}
