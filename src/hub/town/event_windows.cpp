/*
 * Opens the windows of events, the check-in and the diamond shop, each after the replies it needs.
 * For events the list of what is running is renewed first, then the data is fetched for those
 * parts that are on, and only then does the window open. An event that is over gets an alert
 * instead. Callers receive the window, or null when none was opened.
 */
#include "hub/town/event_windows.h"

#include "foundation/data/event_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "hub/mode_open_manager.h"
#include "protocol/actions/events.h"
#include "protocol/actions/items.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "protocol/doubt.h"
#include "tutorial/guide_manager.h"

namespace {

using ModeOpenManager::isOpen;
using ModeOpenManager::Kind;

// The tutorial's overlay, which has led there, would lie over the window.
std::shared_ptr<Node> openWindow(std::string_view name, const Value& argument = {})
{
    // Removed only at this point, so the guide stays when a request has failed or the event is
    // over.
    GuideManager::removeGuide();
    return SceneManager::openLayer(name, argument, {}, heights::window);
}

// What was known before counts on when the server refuses to tell. When it doesn't answer, nothing opens.
bool knowsActivities()
{
    return Actions::ActivityInfoReq() || cNetwork::isAnswering();
}

// One reply tells of all rewards for what has been paid.
bool knowsPayRewards()
{
    // Asks only if one of the two is on. Otherwise there is nothing to know, which counts as
    // success.
    return !(eventWindows::hasTotalPay() || isOpen(Kind::normal, event_ids::rebate))
        || Actions::TotalPayRewardInfoReq();
}

std::shared_ptr<Node> openActivityWindow(bool knowsPay, const Value& activity = {})
{
    const bool knowsGathering
        = !isOpen(Kind::normal, event_ids::gathering) || Actions::OptActivityInfoReq(event_ids::gathering);
    // A missing pay reply doesn't hold back the other requests, but it does keep the window shut.
    return Actions::RewardTaskInfoReq() && knowsPay && knowsGathering
        ? openWindow("activitie_main_layer", activity)
        : nullptr;
}

}

namespace eventWindows {

bool hasTotalPay()
{
    return !SceneManager::getKeepData("ActivityInfoRes")["total_pay_list"].empty();
}

void openCheckIn()
{
    if (Actions::SignInfoReq() && Actions::ServerTimeReq() && Actions::MoneySignInfoReq())
        openWindow("checkin_layer");
}

void openDiamondShop()
{
    if (Actions::VipShopInfoReq() && Actions::DiamondShopInfoReq())
        openWindow("vip_shop");
}

bool isActivityOpen(int id)
{
    // Total pay has a list of its own in the reply, so it can be on without its id being among the
    // activities.
    return isOpen(Kind::normal, id) || (id == totalPayActivity && hasTotalPay());
}

std::shared_ptr<Node> openActivities()
{
    // Has to come first, because the checks below read the list that this request renews.
    if (!knowsActivities())
        return nullptr;
    const bool knowsPay = knowsPayRewards();
    if (isOpen(Kind::normal))
        return openActivityWindow(knowsPay);
    mylib::showAlert("暂无开放活动");
    return nullptr;
}

std::shared_ptr<Node> jump_activitie_main_layer(int activity)
{
    if (!knowsActivities())
        return nullptr;
    const bool knowsPay = knowsPayRewards();
    if (isActivityOpen(activity))
        return openActivityWindow(knowsPay, activity);
    // The town hears of the end through the alert's callback and can take the button away. The
    // list follows only if another normal event is still running.
    mylib::showAlert("该活动已经结束", [activity] {
        SceneManager::notifyUpdateUI("activityEnded", activity);
        showActivityList();
    });
    return nullptr;
}

void showActivityList()
{
    if (isOpen(Kind::normal))
        SceneManager::addLayerClass("activitie_layer");
}

bool isNewYearOn()
{
    return isOpen(Kind::newYear) || hasTotalPay();
}

std::shared_ptr<Node> openNewYear(const Value& activity)
{
    if (!knowsActivities())
        return nullptr;
    // With neither the New Year nor total pay on, this line and the next are true without a
    // request, and the alert follows at once.
    const bool knowsShop = !isOpen(Kind::newYear) || Actions::OptShopInfoReq();
    // Total pay alone is enough to open this window, even when no New Year event runs.
    const bool knowsPay = !hasTotalPay() || Actions::TotalPayRewardInfoReq();
    if (!isNewYearOn())
        mylib::showAlert("春节活动已经结束");
    else if (Actions::ItemInfoReq() && knowsShop && knowsPay)
        return openWindow("NY_activitie_mian_layer", activity);
    return nullptr;
}

std::shared_ptr<Node> openChristmas(const Value& activity)
{
    if (!knowsActivities())
        return nullptr;
    if (!isOpen(Kind::xmas)) {
        mylib::showAlert("活动已经结束");
        return nullptr;
    }
    const bool knowsQuiz = !isOpen(Kind::xmas, event_ids::quiz) || Actions::XmasQuizInfoReq();
    const bool knowsPay = !isOpen(Kind::xmas, event_ids::rebate) || Actions::TotalPayRewardInfoReq();
    // Two shops share one reply, so it is asked for once if either is on.
    const bool hasShop
        = isOpen(Kind::xmas, event_ids::shopForCurrencies) || isOpen(Kind::xmas, event_ids::shopForItems);
    const bool knowsShop = !hasShop || Actions::OptShopInfoReq();
    // Equipment and items are needed whatever is on. A single missing reply keeps the window shut,
    // without an alert from here.
    if (!Actions::EquipInfoReq() || !Actions::ItemInfoReq() || !knowsQuiz || !knowsPay || !knowsShop)
        return nullptr;
    return openWindow("XMAS_activitie_mian_layer", activity);
}

}
