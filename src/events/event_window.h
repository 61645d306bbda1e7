// A window of events: a tab for each that is on, and the page of the one that is chosen.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "events/activity/activity_tabs.h"
#include "events/event_page.h"
#include "foundation/screens/basic_layer.h"

class EventWindow : public BasicLayer {
public:
    void markNews();                                     // the page that is shown may have less to claim
    void celebrate(const std::shared_ptr<Node>& effect); // over that page, and no longer than it is shown
    // A page's popup. As long as it lies over the window, the page is there to hear from it.
    void openPopup(const std::function<std::shared_ptr<Node>()>& make) const;
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

protected:
    explicit EventWindow(std::string_view layout, std::string_view tabFrame = ActivityTabs::usualFrame);

    void addPage(int activity, std::string_view icon, const std::shared_ptr<EventPage>& page);
    bool showPage(int activity); // false when it has none
    void showFirstPage();        // if there is any
    // Pages show what was known when they were made. When the server has told it anew, a new window takes the
    // place of this one, with the page of this activity; none when that is over, which the user is told. With
    // 0 no page was shown.
    virtual std::shared_ptr<Node> openAnew(int activity) const = 0;

    std::size_t selected = 0; // the tab, counted from 1; 0 while none is

private:
    void select(std::size_t tab);

    struct Tab {
        int activity;
        Widget& button;
        EventPage& page;
    };
    ActivityTabs row;
    std::weak_ptr<Node> celebration;
    std::vector<Tab> tabs;
};
