// The drink factory: the user's machines fill a store, which he empties now and then. From here he also robs
// the factories of others.
#pragma once

#include <string_view>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "foundation/user/countdown.h"
#include "growth/factory/rob_records.h"
#include "growth/factory/robbing_panel.h"

class FactoryScene : public BasicScene {
public:
    FactoryScene(); // of what has been asked for before

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    bool showAnew() override;

private:
    void showOnBoth(std::string_view label, std::string_view text);
    void takeFactory();
    void showFactory();
    void showStock();
    void showMachine();
    std::shared_ptr<Widget> machineAt(int place, const Value& machine, bool isFull);
    std::shared_ptr<Widget> lockedAt(int place, bool isNext);
    void showProtection();
    void updateWaitTime();

    void collect();
    void takeGoods();
    void leadOut();
    void offerToCollectNow();
    static void offerMachine();

    BasicLayer& panel;
    RobbingPanel& robbing;
    RobRecords& records;
    ScrollView& machines;
    Widget &closeButton, &searchBtn, &receiveBtn, &waitBox;
    int stock = 0;
    Countdown wait, protection;
};
