// A page of the activity window: one running event, and what it gives.
//
// All pages are made when the window opens, in the order of their tabs, from the replies that are kept by
// then; a page may ask for more. It is there also when that fails: as far as it could be filled.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"
#include "events/event_page.h"

class ActivitieMainLayer;

class ActivityPage : public EventPage {
public:
    ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout);

protected:
    // "1月05日08:00-2月01日23:59", in the device's time zone.
    static std::string period(const Value& from, const Value& to);
    void goRecharging(); // and close the window

    ActivitieMainLayer& window;
};
