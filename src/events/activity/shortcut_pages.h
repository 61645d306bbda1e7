// Advertisements that lead to other screens.
#pragma once

#include "events/activity/activity_page.h"

class TenDrawsPage : public ActivityPage {
public:
    explicit TenDrawsPage(ActivitieMainLayer& shownIn);
};

class CheckInPage : public ActivityPage {
public:
    explicit CheckInPage(ActivitieMainLayer& shownIn);
};
