// Past robberies, as the first drink factory showed them.
#pragma once

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/controls.h"

class PlayerPowerUpRecord : public BasicLayer {
public:
    PlayerPowerUpRecord();

private:
    void showScrollViewWithkind(int kind); // 1: when the user was robbed, 2: when he robbed others

    const Value records; // the server's reply; nothing when it hasn't told them
    ScrollView& list;
    Tabs tabs;
};
