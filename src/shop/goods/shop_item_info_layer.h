// Tells about a thing on sale before one buys it: what it is, how many of it the user has, and what it costs.
//
//     SceneManager::openLayer("shop_item_info_layer",
//         {{"id", 403001}, {"price_type", 1}, {"price", 3000}, {"item_num", 5}, {"linked_obj", goods}},
//         [this](const Value&) { buy(); });
//
// The answer comes when the user wants it and can pay; then the popup closes. Of `linked_obj` only `has_buy`
// is read, anew after the answer. `level` is that of a strengthened piece of equipment. With any value for
// `compact`, false too, the popup has its other layout.
#pragma once

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class ShopItemInfoLayer : public BasicLayer {
public:
    ShopItemInfoLayer(const Value& offered, const SceneManager::Answer& answer);

private:
    void showThing();
    void showState();
    void offerCard();
    void buy();

    const Value offer, id;
    const SceneManager::Answer onBuy;
    Widget& buyButton;
};
