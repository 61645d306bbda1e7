// The activity window: a tab for each running event that has a page. eventWindows::openActivities asks for
// what the pages show and opens it.
#pragma once

#include <memory>
#include <vector>

#include "events/activity/activity_page.h"
#include "events/event_window.h"

class ActivitieMainLayer : public EventWindow {
public:
    // Shows the page of this activity. Without one it is the first.
    explicit ActivitieMainLayer(const Value& activity = {});

    // Pages write into it what a claim has changed.
    const Value activities; // the activity.ActivityInfoRes at the time of opening
    const int vipLevel, userLevel;
    const bool hasPaid; // money, at any time

private:
    std::shared_ptr<Node> openAnew(int activity) const override;

    using MakePage = std::shared_ptr<ActivityPage> (*)(ActivitieMainLayer&);
    struct Kind;
    static const std::vector<Kind>& kinds();
};
