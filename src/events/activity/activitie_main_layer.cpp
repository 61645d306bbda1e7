/*
 * The window that holds the events' pages, with a tab for each open event. A fixed table gives the
 * order, the icon and a function that makes the page. The constructor first takes what is known of
 * the user and the events, then adds the pages of open events, and finally shows the one asked for
 * or the first. The tab row is scrolled only after that, since it depends on the chosen tab.
 */
#include "events/activity/activitie_main_layer.h"

#include "events/activity/activeness_page.h"
#include "events/activity/collect_players_page.h"
#include "events/activity/level_gifts_page.h"
#include "events/activity/login_days_page.h"
#include "events/activity/lotto/lotto_page.h"
#include "events/activity/meal_page.h"
#include "events/activity/recharge/fund_page.h"
#include "events/activity/recharge/recharge_pages.h"
#include "events/activity/ring_page.h"
#include "events/activity/shortcut_pages.h"
#include "events/activity/sponsor_page.h"
#include "events/quiz/quiz_page.h"
#include "foundation/data/event_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "hub/town/event_windows.h"
#include "protocol/actions/user.h"

namespace {

constexpr std::size_t tabsInSight = 5; // for one behind these the row is scrolled

// Gives page classes one common function type, so that the table can hold them side by side.
template <class Page> std::shared_ptr<ActivityPage> pageOf(ActivitieMainLayer& window)
{
    return std::make_shared<Page>(window);
}

// This event has no class of its own: the plain page just shows the layout.
std::shared_ptr<ActivityPage> trialsAdvertisement(ActivitieMainLayer& window)
{
    return std::make_shared<ActivityPage>(window, "Activitie_Vintrey.json");
}

}

struct ActivitieMainLayer::Kind {
    int activity;
    std::string_view icon;
    MakePage page;
};

// In the order of the tabs.
const std::vector<ActivitieMainLayer::Kind>& ActivitieMainLayer::kinds()
{
    // Built on the first call and then shared by all windows, so the returned reference stays
    // valid.
    static const std::vector<Kind> all{
        {event_ids::rebate, "Icon-Putaway-Celebrate-ip.png", pageOf<RebatePage>},
        {eventWindows::totalPayActivity, "Icon-Activity-Mountain-Present-Brisco-ip.png",
            pageOf<RechargePresentPage>},
        {event_ids::gathering, "Icon-Activity-Mountain-Present-New-Brisco-ip.png",
            pageOf<CollectPlayersPage>},
        {event_ids::loginDays, "Icon-Activity-Continuous-Login-ip.png", pageOf<LoginDaysPage>},
        {event_ids::ring, "Icon-Ring-Kings-Championship-ip.png", pageOf<RingPage>},
        {event_ids::recharge, "Icon-Activity-Recharge-Rebate-ip.png", pageOf<RechargePage>},
        {event_ids::firstRecharge, "Icon-Activity-First-Welfare-ip.png", pageOf<FirstRechargePage>},
        {event_ids::quiz, "Icon-Activity-Match-Guess-Protagonist-ip.png", pageOf<QuizPage>},
        {event_ids::lotto, "Icon-Selection-Newcomer-Big-Lotto-ip.png", pageOf<LottoPage>},
        {event_ids::checkIn, "Icon-Activity-Everyday-Check-ip.png", pageOf<CheckInPage>},
        {event_ids::meals, "Icon-Activity-Action-Supply-ip.png", pageOf<MealPage>},
        {event_ids::levelGifts, "Icon-Activity-Level-Present-ip.png", pageOf<LevelGiftsPage>},
        {event_ids::fund, "Icon-Open-Fund-ip.png", pageOf<FundPage>},
        {event_ids::tenDraws, "Icon-Activity-10-Lottery-ip.png", pageOf<TenDrawsPage>},
        {event_ids::activeness, "Icon-Activity-Today-Activeness-ip.png", pageOf<ActivenessPage>},
        {event_ids::sponsor, "Icon-Activity-Sponsor-ip.png", pageOf<SponsorPage>},
        {event_ids::ultimateTrials, "Icon-Vintrey-Ultimate-Combat-ip.png", trialsAdvertisement},
    };
    return all;
}

// The page makers receive this window while its constructor is still running. What a page reads
// from it has to be set in the initialiser list, not in the body after the loop.
ActivitieMainLayer::ActivitieMainLayer(const Value& activity)
    : EventWindow("Activitie_Frame.json")
    , activities(SceneManager::getKeepData("ActivityInfoRes"))
    , vipLevel(kept::vipLevel())
    , userLevel(kept::userLevel())
    , hasPaid(kept::userInfo()["pay_info"].number() > 0 || kept::userInfo()["velmor_pay_info"].number() > 0)
{
    Actions::ServerTimeReq(); // for countdowns
    for (const Kind& kind : kinds())
        if (eventWindows::isActivityOpen(kind.activity))
            addPage(kind.activity, kind.icon, kind.page(*this));
    // Comes after the loop, because a page has to be added before it can be shown.
    if (activity)
        showPage(activity.integer());
    else
        showFirstPage();
    // To the end of the row, as far as the chosen tab and the one before it stay in sight.
    if (auto& view = get<ScrollView>("ScrollView_Menu"); selected > tabsInSight) {
        // Tabs up to the fifth need no scrolling. For the seventh, the row jumps to its end and
        // then comes back as far as needed to show the sixth.
        view.jumpTo({.x = 100});
        view.reveal(*view.child(int(selected) - 1));
    }
}

// Reopens the window at the given event; 0 or a negative number stands for no particular one and
// leads to the list of events.
std::shared_ptr<Node> ActivitieMainLayer::openAnew(int activity) const
{
    return activity > 0 ? eventWindows::jump_activitie_main_layer(activity) : eventWindows::openActivities();
}
