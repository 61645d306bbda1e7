// The first drink factory that the game had. Nothing in the game opens it any more.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

// Keeps the state of a factory screen between server messages and splits its drawing over several
// small methods. The plain numbers and the list of producers stay together in data_tab, while two
// counts in seconds stand beside it, so that they can change without touching the record.
class PlayerPowerUpMainLayer : public BasicLayer {
public:
    PlayerPowerUpMainLayer();
    ~PlayerPowerUpMainLayer() override;

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    // Missing fields count as 0, and no machines as none.
    struct Factory {
        // The store size is the one number here that starts at 1 instead of 0.
        int building_level = 0, producerMaxLevel = 0, maxNumOnceTime = 0, maxNumInStore = 1;
        int waitTimeAfterOnceGet = 0, zuanshiGetCost = 0;
        int protect_time = 0, current_goods_num = 0, waitTimeToGet = 0;
        int junshiji_id = 0;
        Value producerVec = Value::list();
    };

    void getDataFromServer();
    void takeFactory();
    void setData();
    void setJunShiJi();
    void setScrollViewContent();
    std::shared_ptr<Widget> unlockNode(int position, const Value& machine);
    std::shared_ptr<Widget> lockNode(int slot);
    void showStock();
    void showLingQuButtonText();
    void updateZuanShiNum();
    void countDown();

    void collect();
    void updateDataAfterLingQu();
    bool ask(
        std::string_view news, const std::function<bool()>& request, void (PlayerPowerUpMainLayer::*heard)());

    // A reference, so the constructor has to bind it before its body runs.
    ScrollView& machines;
    Factory data_tab;
    int protect_time = 0, timeLingQu = 0; // seconds
};
