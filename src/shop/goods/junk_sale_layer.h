// Some things are worth nothing but their price. Whoever enters a shop with such junk is asked whether he
// sells it, all at once.
#pragma once

#include "foundation/screens/basic_layer.h"

class JunkSaleLayer : public BasicLayer {
public:
    static void showAutoSellLayer(); // if he has any

    explicit JunkSaleLayer(const Value& things); // a list of {item_template_id, item_count}

private:
    void showThing(const Value& item);
    void sell();

    // What has no room on the panel isn't sold either.
    const Value shown = Value::list();
};
