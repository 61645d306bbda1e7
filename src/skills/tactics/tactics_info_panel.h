// What one of the club's tactics is worth: its level, the tactics that it counters and that counter it, and
// how well each position plays it.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class TacticsInfoPanel : public BasicLayer {
public:
    explicit TacticsInfoPanel(const std::function<void()>& train); // is hidden at first

    void showUpgradeInfo(int tactic);

private:
    void showTrainButton(int tactic);
    void showRivals(const Value& row);
    void showPositions(const Value& row, double level);
};
