// Past robberies, as the first drink factory showed them.
#pragma once

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/controls.h"
#include "protocol/hooks.h"

class PlayerPowerUpRecord : public BasicLayer {
public:
    PlayerPowerUpRecord();

    // Of the last reply that told of them, whoever has asked for it.
    static void setRecords(cNetwork::RobRecord list, const Value& records);

private:
    void getDataFromServer();
    void showScrollViewWithkind(int kind); // 1: when the user was robbed, 2: when he robbed others

    ScrollView& list;
    Tabs tabs;
};
