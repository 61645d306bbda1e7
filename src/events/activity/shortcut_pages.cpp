/*
 * Each page has a single button that leads elsewhere, one by sending a request and the other by
 * opening a window.
 */
#include "events/activity/shortcut_pages.h"

#include "foundation/data/unlock_ids.h"
#include "foundation/tips/unlocking.h"
#include "hub/town/event_windows.h"
#include "protocol/actions/shops.h"

namespace {

}

// The reply opens the scouts' screen.
TenDrawsPage::TenDrawsPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_First_Draw.json")
{
    get<Widget>("Button_Come_To_1").onTap([] { Actions::ScoutInfoReq(); });
}

CheckInPage::CheckInPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Check_In_With_Welfare.json")
{
    get<Widget>("Button_View").onTap([] {
        // Tested at the tap, so a feature unlocked while the page is showing opens without
        // rebuilding it.
        if (Global_Config::isModeUnLock(unlock_ids::signingIn))
            eventWindows::openCheckIn();
    });
}
