// Raises a player by one star: what that costs, what it brings, and where his fragments are won.
//
// Who opens it has asked for the league's map, and below five stars for the preview of the next one.
#pragma once

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "players/player_screen.h"
#include "players/stars/star_costs.h"

class TeamPlayerUpStarLayer : public PlayerScreen {
public:
    TeamPlayerUpStarLayer(const Value& argument, const SceneManager::Answer& answer);

private:
    void showHeads();
    void showComplete(); // he has all stars
    void showAttributes();

    void raise();
    void takeReply();
    void showSuccess(const Role& old);

    // As they were when the screen was opened.
    const int stars, next;
    const players::StarCost cost;
    const double fragments, materials;
    Tabs tabs; // attributes, sources
};
