// The user's latest matches in the arena, each of which he can watch again.
#pragma once

#include "foundation/screens/basic_layer.h"

class BattleRecordLayer : public BasicLayer {
public:
    BattleRecordLayer(); // as the server has told them last
};
