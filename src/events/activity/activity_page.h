// A page of the activity window: one running event, and what it gives.
//
// All pages are made when the window opens, in the order of their tabs, from the replies that are kept by
// then; a page may ask for more. It is there also when that fails: as far as it could be filled.
#pragma once

#include <string_view>

#include "core/value.h"
#include "events/event_page.h"

class ActivitieMainLayer;

class ActivityPage : public EventPage {
public:
    ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout);

protected:
    void goRecharging(); // and close the window

    ActivitieMainLayer& window;
};
