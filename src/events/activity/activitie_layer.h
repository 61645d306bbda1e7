// The list of running events, as banners. The user sees it when he first comes into the town.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class ActivitieLayer : public BasicLayer {
public:
    ActivitieLayer();

    bool showAnew() override; // it would open once more

private:
    void showList();

    ScrollView& list;
};
