#include "events/activity/activity_page.h"

#include "engine/layout.h"

ActivityPage::ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout)
    : window(shownIn)
{
    const auto widgets = layouts::get(layout);
    widgets->setAnchor({0, 0});
    widgets->setPosition(0, 0);
    add(widgets);
    setAnchor({0, 0});
}
