// Tells where one player's fragments are won, whether the user has him or not:
//
//     SceneManager::openLayer("TeamPlayerUpgradeAddFriendlyLayer", {{"id", player}});
//
// With {"untold", true} it says nothing of how many the user has. Who opens it has asked for the league's
// map.
#pragma once

#include "foundation/screens/basic_layer.h"

class TeamPlayerUpgradeAddFriendlyLayer : public BasicLayer {
public:
    explicit TeamPlayerUpgradeAddFriendlyLayer(const Value& argument);
    void updateUI(std::string_view event, const Value& data) override;
};
