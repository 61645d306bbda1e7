// A thing in a shop: {cell_id, item_id, item_num, price, price_type, has_buy}. It stands in the shop's grid.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/widgets/widget.h"

class GoodsCell {
public:
    GoodsCell(std::shared_ptr<Widget> cell, const Value& thing);

    void showPrice();          // by what the user can pay now, and whether the thing is sold out
    void lock(int guildLevel); // until his guild has reached that
    void priceInDice();        // as the quiz's shop does

    const std::shared_ptr<Widget> root;
    const Value goods; // the kept record itself

private:
    void showThing();
    void showName();
};
