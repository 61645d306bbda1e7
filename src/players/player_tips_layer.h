// The card of any player, as he is when one first gets him. For screens that offer players:
//
//     SceneManager::openLayer("playertips_layer", {{"id", player}}, {}, 1);
#pragma once

#include "foundation/screens/basic_layer.h"

class PlayerTipsLayer : public BasicLayer {
public:
    explicit PlayerTipsLayer(const Value& argument);

private:
    void showCard();
    void showAttributes();
    void showGeneral();
    void showTalents();
    void showTags();

    const Value player, card; // his id, and his row in the table of players
};
