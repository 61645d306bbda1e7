#include "events/event_page.h"

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"

EventPage::EventPage(std::string_view layout)
{
    const auto widgets = layouts::get(layout);
    widgets->setAnchor({0, 0});
    widgets->setPosition(0, 0);
    add(widgets);
    setAnchor({0, 0});
}

std::string EventPage::moment(const Value& time)
{
    const clocks::Date date = clocks::date(std::int64_t(time.number()), clocks::Zone::device);
    return text::format("%d月%02d日%02d:%02d", {date.month, date.day, date.hour, date.minute});
}

std::string EventPage::period(const Value& from, const Value& to)
{
    return moment(from) + "-" + moment(to);
}
