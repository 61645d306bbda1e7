// The activity window: a tab for each running event that has a page. eventWindows::openActivities asks for
// what the pages show and opens it.
#pragma once

#include <memory>
#include <vector>

#include "events/activity/activity_page.h"
#include "events/activity/activity_tabs.h"
#include "foundation/basic_layer.h"

class ActivitieMainLayer : public BasicLayer {
public:
    // Shows the page of this activity. Without one it is the first.
    explicit ActivitieMainLayer(const Value& activity = {});

    void markNews(); // the page that is shown may have less to claim

    // Pages write into it what a claim has changed.
    const Value activities; // the activity.ActivityInfoRes at the time of opening
    const int vipLevel, userLevel;
    const bool hasPaid; // money, at any time

private:
    struct Tab {
        Widget& button;
        ActivityPage& page;
    };
    using MakePage = std::shared_ptr<ActivityPage> (*)(ActivitieMainLayer&);
    struct Kind;
    static const std::vector<Kind>& kinds();

    void addTab(const Kind& kind);
    void select(std::size_t tab);

    ActivityTabs tabRow;
    std::vector<Tab> tabs;
    std::size_t selected = 0; // counted from 1; 0 while no tab is
};
