// The older list of a player's attributes, with what his equipment and his titles add to them by rules of its
// own: a superstar level adds nothing here.
#pragma once

#include "foundation/screens/basic_layer.h"

class TeamPlayerPropLayer : public BasicLayer {
public:
    explicit TeamPlayerPropLayer(const Value& argument); // {id}
};
