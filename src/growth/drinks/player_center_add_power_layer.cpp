/*
 * Sets up the drinks screen for sports drinks, where a held card drinks every tenth of a second
 * without waiting first. In its tutorial section the guide points to the first card, then to the
 * close button.
 */
#include "growth/drinks/player_center_add_power_layer.h"

#include "foundation/data/thing_ids.h"
#include "growth/drinks/player_center_add_power_node.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr Drinks sportsDrinks{{{thing_ids::energyDrinks[0], "小瓶运动饮料不足"},
    {thing_ids::energyDrinks[1], "中瓶运动饮料不足"}, {thing_ids::energyDrinks[2], "大瓶运动饮料不足"}}};

}

PlayerCenterAddPowerLayer::PlayerCenterAddPowerLayer()
    : DrinksLayer(
        {"Physical_Power_Add.json", "Button_close", 0.1}, sportsDrinks, invite<PlayerCenterAddPowerNode>)
{
    GuideManager::offer("PlayerCenterAddPowerLayer.closeButton", closeButton);
}

void PlayerCenterAddPowerLayer::onEnter()
{
    DrinksLayer::onEnter();
    if (GuideManager::isGuide(mode::power) && firstCard())
        GuideManager::guideMainScene(*firstCard());
}

void PlayerCenterAddPowerLayer::holdEnded()
{
    // Reached however a hold ends: by lifting the finger, by scrolling or by a refused drink.
    if (GuideManager::isSection(mode::power))
        GuideManager::guideMainScene(closeButton);
}

void PlayerCenterAddPowerLayer::closing()
{
    if (GuideManager::isSection(mode::power))
        GuideManager::guideFinish(mode::forth_finish);
}
