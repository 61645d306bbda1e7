// The town's two menus, which slide out of one key: the lower one to the left, the other upwards.
#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"

class TownMenus {
public:
    explicit TownMenus(const Node& layout);

    void show(bool on, double seconds = 0);

private:
    void toggle();

    ScrollView &lower, &upper;
    Button& key;
};
