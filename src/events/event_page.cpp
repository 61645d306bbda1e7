#include "events/event_page.h"

#include "engine/layout.h"

EventPage::EventPage(std::string_view layout)
{
    const auto widgets = layouts::get(layout);
    widgets->setAnchor({0, 0});
    widgets->setPosition(0, 0);
    add(widgets);
    setAnchor({0, 0});
}
