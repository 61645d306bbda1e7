#include "events/activity/activitie_main_layer.h"

#include "events/activity/activeness_page.h"
#include "events/activity/collect_players_page.h"
#include "events/activity/fund_page.h"
#include "events/activity/level_gifts_page.h"
#include "events/activity/login_days_page.h"
#include "events/activity/lotto_page.h"
#include "events/activity/meal_page.h"
#include "events/activity/recharge_pages.h"
#include "events/activity/ring_page.h"
#include "events/activity/shortcut_pages.h"
#include "events/activity/sponsor_page.h"
#include "events/quiz/quiz_page.h"
#include "foundation/kept.h"
#include "foundation/scene_manager.h"
#include "hub/town/event_windows.h"
#include "protocol/actions.h"

namespace {

constexpr std::size_t tabsInSight = 5; // for one behind these the row is scrolled

template <class Page> std::shared_ptr<ActivityPage> pageOf(ActivitieMainLayer& window)
{
    return std::make_shared<Page>(window);
}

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
    static const std::vector<Kind> all{
        {10004, "Icon-Putaway-Celebrate-ip.png", pageOf<RebatePage>},
        {eventWindows::totalPayActivity, "Icon-Activity-Mountain-Present-Brisco-ip.png",
            pageOf<RechargePresentPage>},
        {20012, "Icon-Activity-Mountain-Present-New-Brisco-ip.png", pageOf<CollectPlayersPage>},
        {10008, "Icon-Activity-Continuous-Login-ip.png", pageOf<LoginDaysPage>},
        {21001, "Icon-Ring-Kings-Championship-ip.png", pageOf<RingPage>},
        {10014, "Icon-Activity-Recharge-Rebate-ip.png", pageOf<RechargePage>},
        {10011, "Icon-Activity-First-Welfare-ip.png", pageOf<FirstRechargePage>},
        {10003, "Icon-Activity-Match-Guess-Protagonist-ip.png", pageOf<QuizPage>},
        {20019, "Icon-Selection-Newcomer-Big-Lotto-ip.png", pageOf<LottoPage>},
        {10013, "Icon-Activity-Everyday-Check-ip.png", pageOf<CheckInPage>},
        {10009, "Icon-Activity-Action-Supply-ip.png", pageOf<MealPage>},
        {10010, "Icon-Activity-Level-Present-ip.png", pageOf<LevelGiftsPage>},
        {10016, "Icon-Open-Fund-ip.png", pageOf<FundPage>},
        {10012, "Icon-Activity-10-Lottery-ip.png", pageOf<TenDrawsPage>},
        {20011, "Icon-Activity-Today-Activeness-ip.png", pageOf<ActivenessPage>},
        {20014, "Icon-Activity-Sponsor-ip.png", pageOf<SponsorPage>},
        {20020, "Icon-Vintrey-Ultimate-Combat-ip.png", trialsAdvertisement},
    };
    return all;
}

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
    if (activity)
        showPage(activity.integer());
    else
        showFirstPage();
    // To the end of the row, as far as the chosen tab and the one before it stay in sight.
    if (auto& view = get<ScrollView>("ScrollView_Menu"); selected > tabsInSight)
        view.setInnerPosition({-view.child(int(selected) - 1)->box().left(), 0});
}
