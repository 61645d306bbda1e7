/*
 * Ties a page to the window it is shown in, which closes only if openChargeLayer() returns true.
 */
#include "events/activity/activity_page.h"

#include "events/activity/activitie_main_layer.h"
#include "foundation/popups/ui_property.h"

ActivityPage::ActivityPage(ActivitieMainLayer& shownIn, std::string_view layout)
    : EventPage(layout)
    , window(shownIn)
{
}

void ActivityPage::goRecharging()
{
    if (cUIProperty::openChargeLayer())
        window.removeSelf();
}
