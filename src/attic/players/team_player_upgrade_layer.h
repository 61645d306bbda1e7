// The older screen that raises a player by one star. It takes the place of TeamPlayerInformation for a while.
#pragma once

#include <string_view>

#include "players/player_screen.h"
#include "players/stars/star_costs.h"

class TeamPlayerUpgradeLayer : public PlayerScreen {
public:
    TeamPlayerUpgradeLayer(const Value& argument, SceneManager::Answer roster);

private:
    void setData();
    void showSubstitute();
    std::string_view isToNext() const; // what is missing; nothing when he is ready

    void ask();
    void raise();
    Widget& star(int number) const;

    // As they were when the screen was opened.
    const int stars;
    const players::StarCost cost;
    const double fragments, materials, substitutes;
};
