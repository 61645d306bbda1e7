// A chest of the ladder is opened: the user picks one of three gifts, all of which hold what the server has
// drawn for him.
#pragma once

#include "foundation/basic_layer.h"

class BackToBackAwardResultLayer : public BasicLayer {
public:
    explicit BackToBackAwardResultLayer(const Value& reply); // {items, item_info}

private:
    void unpack(const Value& reply);
};
