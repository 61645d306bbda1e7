// What the user reads for the nine attributes of players.
#pragma once

#include <array>
#include <string_view>

namespace players {

struct AttributeName {
    std::string_view attribute, name;
};
inline constexpr std::array<AttributeName, 9> attributeNames{{
    {"block", "盖帽"},
    {"disturb", "干扰"},
    {"dribble", "控球"},
    {"dunk", "扣篮"},
    {"pass", "传球"},
    {"point2", "2分"},
    {"point3", "3分"},
    {"rebound", "篮板"},
    {"steal", "抢断"},
}};

}
