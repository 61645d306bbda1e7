// The user's latest matches in the arena, each of which he can watch again.
#pragma once

#include "foundation/basic_layer.h"

class BattleRecordLayer : public BasicLayer {
public:
    // Each {battle_record_info, change_rank}; the server counts them in this order.
    explicit BattleRecordLayer(const Value& records);
};
