// The user's players: their order, who can be evolved or is in training, and how much energy they have.
#pragma once

#include <optional>

#include "core/value.h"

namespace Global_Config {

double player_total_tili(); // a player's full energy
int player_max_level();     // the highest level that a user can reach

void getUserPaixu(const Value& roles); // puts the list into the order of the roster
struct GPCard {
    bool ready; // the player can be evolved with it now
    int id;
};
std::optional<GPCard> getIsUpGPPlayer(const Value& role); // none for players who can't be evolved
bool isTraining(const Value& role);                       // tactics; he drinks nothing meanwhile
double getRoleEnergy();    // how much those of the attacking lineup who may drink lack in all
double getRoleMinEnergy(); // of its most tired player

}
