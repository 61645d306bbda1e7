// For fixtures of a season's edition or that for reviews, as their first base: the game and its server begin
// with it.
#pragma once

#include <string_view>

#include "foundation/device/game_config.h"

struct Edition {
    explicit Edition(std::string_view season) { game_config::setSeason(season); }
    ~Edition() { game_config::setSeason(""); }
    Edition(const Edition&) = delete;
    Edition& operator=(const Edition&) = delete;
};
