// Tells where one player's fragments are won, whether the user has him or not:
//
//     SceneManager::openLayer("TeamPlayerUpgradeAddFriendlyLayer", {{"id", player}, {"held", 12}, {"needed",
//     80}});
//
// Without `needed` he needs no more. Who opens it has asked for the league's map.
#pragma once

#include "foundation/basic_layer.h"

class TeamPlayerUpgradeAddFriendlyLayer : public BasicLayer {
public:
    explicit TeamPlayerUpgradeAddFriendlyLayer(const Value& argument);
};
