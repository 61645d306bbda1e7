// One day of the carnival, over the cards of all: its gifts, and two lists of tasks. A bar above leads to the
// other days.
#pragma once

#include <functional>

#include "engine/widgets/scroll_view.h"
#include "events/activity/activity_tabs.h"
#include "events/carnival/carnival.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class CarnivalDayLayer : public BasicLayer {
public:
    // It closes, and the user goes back to the cards, or away to pay.
    enum class Leads { back, away };
    CarnivalDayLayer(int day, std::function<void(Leads)> onClose);

    bool showAnew() override; // the day that he has chosen

private:
    void close(Leads where);
    void addDays();
    void lockDays(); // those that haven't been reached yet
    void showDay(int day);
    void showTab(int tab);

    Carnival carnival;
    const std::function<void(Leads)> closed;
    ScrollView& dayBar;
    ActivityTabs days;
    Widget& page;
    ScrollView& list;
    Tabs tabs;
    int shownDay = 0;
};
