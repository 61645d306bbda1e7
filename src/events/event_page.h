// A page of an event's window, with all that stands in its layout.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/widget.h"

class EventPage : public Node {
public:
    explicit EventPage(std::string_view layout);

    // The user can claim something now: a red dot on the tab says so. After a claim the page tells its window
    // to look again.
    virtual bool hasNews() const { return false; }
    virtual void thingsChanged() { } // the user has got some, perhaps on another page

protected:
    // "1月05日08:00" and "1月05日08:00-2月01日23:59", in the device's time zone.
    static std::string moment(const Value& time);
    static std::string period(const Value& from, const Value& to);
};
