// How a page of the activity window could look, for those who design them. It knows nothing and asks for
// nothing; only debug builds have a button for it.
#pragma once

#include "events/activity/activity_tabs.h"
#include "foundation/screens/basic_layer.h"

class ActivitiePublicLayer : public BasicLayer {
public:
    ActivitiePublicLayer();

private:
    ActivityTabs tabs;
};
