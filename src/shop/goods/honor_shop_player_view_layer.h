// Presents the players on sale in a shop, up to three. A tap on one opens his card.
#pragma once

#include "foundation/screens/basic_layer.h"

class HonorShopPlayerViewLayer : public BasicLayer {
public:
    HonorShopPlayerViewLayer();

private:
    static void show(Widget& place, const Value& player);
};
