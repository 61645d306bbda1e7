#include "growth/player_center_scene.h"

#include "foundation/ui_property.h"
#include "growth/player_center_main_layer.h"

PlayerCenterScene::PlayerCenterScene()
    : BasicScene("PlayerCenter")
{
    cUIProperty::createUserPropertyOn(*this);
    make<PlayerCenterMainLayer>();
}

PlayerCenterMainLayer* PlayerCenterScene::roster() const
{
    for (const auto& child : children())
        if (auto* const layer = dynamic_cast<PlayerCenterMainLayer*>(child.get()))
            return layer;
    return nullptr;
}

void PlayerCenterScene::updateUI(std::string_view event, const Value& data)
{
    if (auto* const layer = roster())
        layer->updateUI(event, data);
}

bool PlayerCenterScene::showAnew()
{
    if (auto* const layer = roster())
        layer->showAnew();
    return true;
}

void PlayerCenterScene::onEnter()
{
    BasicScene::onEnter();
    if (auto* const layer = roster())
        layer->teach();
}
