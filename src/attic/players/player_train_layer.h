// Where players were to be trained once. It shows nothing; training has a page of TeamPlayerInfo.
#pragma once

#include "foundation/screens/basic_layer.h"

class PlayerTrainLayer : public BasicLayer {
public:
    explicit PlayerTrainLayer(const Value& role);
};
