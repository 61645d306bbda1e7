// Past robberies: whom the user has attacked, and who has attacked him. He can watch them again, and take
// revenge.
#pragma once

#include <array>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class RobRecords : public BasicLayer {
public:
    RobRecords(); // hidden at first

    void open(const Value& reply); // with the attacks

private:
    enum Tab { attacks = 1, defences = 2 };
    void showBattleRecord(int tab);
    std::shared_ptr<Widget> rowOf(int tab, const Value& record, int index) const;

    ScrollView& list;
    Tabs tabs;
    std::array<Value, 2> records; // as the tabs stand
};
