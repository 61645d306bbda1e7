// The list of running events, as banners. The user sees it when he first comes into the town.
#pragma once

#include "foundation/basic_layer.h"

class ActivitieLayer : public BasicLayer {
public:
    ActivitieLayer();
};
