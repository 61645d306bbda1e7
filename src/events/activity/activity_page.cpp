#include "events/activity/activity_page.h"

#include "core/clock.h"
#include "core/text.h"
#include "events/activity/activitie_main_layer.h"
#include "foundation/ui_property.h"

ActivityPage::ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout)
    : EventPage(layout)
    , window(shownIn)
{
}

std::string ActivityPage::period(const Value& from, const Value& to)
{
    const auto moment = [](const Value& time) {
        const clocks::Date date = clocks::date(std::int64_t(time.number()), clocks::Zone::device);
        return text::format("%d月%02d日%02d:%02d", {date.month, date.day, date.hour, date.minute});
    };
    return moment(from) + "-" + moment(to);
}

void ActivityPage::goRecharging()
{
    if (cUIProperty::openChargeLayer())
        window.removeSelf();
}
