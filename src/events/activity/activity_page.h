// A page of the activity window: one running event, and what it gives.
//
// All pages are made when the window opens, in the order of their tabs, from the replies that are kept by
// then; a page may ask for more. It is there also when that fails: as far as it could be filled.
#pragma once

#include <string_view>

#include "engine/node.h"

class ActivitieMainLayer;

class ActivityPage : public Node {
public:
    ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout);

    // The user can claim something now: a red dot on the tab says so. After a claim the page tells the window
    // to look again.
    virtual bool hasNews() const { return false; }

protected:
    ActivitieMainLayer& window;
};
