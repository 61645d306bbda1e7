// Past robberies, as the first drink factory showed them.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class PlayerPowerUpRecord : public BasicLayer {
public:
    PlayerPowerUpRecord();

private:
    void showScrollViewWithkind(int kind); // 1: when the user was robbed, 2: when he robbed others

    const Value records; // the server's reply; nothing when it hasn't told them
    ScrollView& list;
    Tabs tabs;
};
