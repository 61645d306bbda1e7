/*
 * Builds the roster's scene and, whenever it is entered, lets the roster start its tutorial if it
 * is there.
 */
#include "growth/player_center_scene.h"

#include "foundation/popups/ui_property.h"
#include "foundation/scenes/renewal.h"
#include "growth/player_center_main_layer.h"

PlayerCenterScene::PlayerCenterScene()
    : BasicScene("PlayerCenter")
{
    cUIProperty::createUserPropertyOn(*this);
    add(renewal::make([] { return std::make_shared<PlayerCenterMainLayer>(); }));
}

PlayerCenterMainLayer* PlayerCenterScene::roster() const
{
    // Searched on each call instead of remembered, because other layers can take the roster's
    // place; then the result is null.
    for (const auto& child : children())
        if (auto* const layer = dynamic_cast<PlayerCenterMainLayer*>(child.get()))
            return layer;
    return nullptr;
}

void PlayerCenterScene::onEnter()
{
    BasicScene::onEnter();
    if (auto* const layer = roster())
        layer->teach();
}
