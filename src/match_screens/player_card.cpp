/*
 * Loads the portrait with stars and level, then sets the training frame and fits the name to its
 * place.
 */
#include "match_screens/player_card.h"

#include "engine/widgets/image.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"

static constexpr double cardFrame = 10; // points, on each side

void showPlayerCard(Widget& card, const court::Player& player)
{
    IconManager::loadFightPlayerNew(
        card, player.player_id, {{"stars", player.star}, {"level", player.level}});
    card.get<Image>("Players_Avatar_Background/Avatar_Quality_Violet_2_Background")
        .setPicture(IconManager::playerBorder(player.train_lv).icon, From::file);
    auto& name = card.get<Widget>("Player_Name");
    // In a parent 120 points wide the name gets 120 - 2 * 10 = 100.
    writeInto(name, player.property["name"].text(), name.parent()->size().width - 2 * cardFrame);
}
