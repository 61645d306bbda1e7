// The first drink factory that the game had. Nothing in the game opens it any more.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"

class PlayerPowerUpMainLayer : public BasicLayer {
public:
    PlayerPowerUpMainLayer();
    ~PlayerPowerUpMainLayer() override;

    void updateUI(std::string_view event, const Value& data) override;

    // What the server tells of the factory, whoever has asked for it.
    static void setFactory(const Value& info);

private:
    void getDataFromServer();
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

    ScrollView& machines;
    int protect_time = 0, timeLingQu = 0; // seconds
};
