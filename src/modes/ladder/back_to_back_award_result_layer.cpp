/*
 * Plays the chest effect, shows three gifts when it ends, and passes the same reply on to the gift
 * screen whichever of them is tapped.
 */
#include "modes/ladder/back_to_back_award_result_layer.h"

#include "engine/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/get_gift_layer.h"

BackToBackAwardResultLayer::BackToBackAwardResultLayer(const Value& reply)
    : BasicLayer("Gift.json")
{
    auto& gifts = get<Widget>("Panel_Gifts");
    gifts.setVisible(false);
    for (const char* const gift : {"Button_Gift_1", "Button_Gift_2", "Button_Gift_3"})
        get<Widget>(gift).onTap([this, reply] { unpack(reply); });

    const EffectPtr chest = cFX::createBattleBox();
    chest->setPosition(ownPoint(stage::middle()));
    add(chest);
    cFX::addAnimationEndEventHandle(chest, [&gifts] { gifts.setVisible(true); });
}

void BackToBackAwardResultLayer::unpack(const Value& reply)
{
    removeSelf();
    // It is added to the running scene, since this layer has just been removed and can't carry it.
    stage::runningScene()->add(get_gift_layer::create(reply));
}
