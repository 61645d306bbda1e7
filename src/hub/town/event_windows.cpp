#include "hub/town/event_windows.h"

#include "foundation/data/event_ids.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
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
void openWindow(std::string_view name, const Value& argument = {})
{
    GuideManager::removeGuide();
    SceneManager::openLayer(name, argument, {}, heights::window);
}

// What was known before counts on when the server refuses to tell. When it doesn't answer, nothing opens.
bool knowsActivities()
{
    return Actions::ActivityInfoReq() || cNetwork::isAnswering();
}

// One reply tells of all rewards for what has been paid.
bool knowsPayRewards()
{
    return !(eventWindows::hasTotalPay() || isOpen(Kind::normal, event_ids::rebate))
        || Actions::TotalPayRewardInfoReq();
}

void openActivityWindow(bool knowsPay, const Value& activity = {})
{
    const bool knowsGathering
        = !isOpen(Kind::normal, event_ids::gathering) || Actions::OptActivityInfoReq(event_ids::gathering);
    if (Actions::RewardTaskInfoReq() && knowsPay && knowsGathering)
        openWindow("activitie_main_layer", activity);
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
    return isOpen(Kind::normal, id) || (id == totalPayActivity && hasTotalPay());
}

void openActivities()
{
    if (!knowsActivities())
        return;
    const bool knowsPay = knowsPayRewards();
    if (isOpen(Kind::normal))
        openActivityWindow(knowsPay);
    else
        mylib::showAlert("暂无开放活动");
}

void jump_activitie_main_layer(int activity)
{
    if (!knowsActivities())
        return;
    const bool knowsPay = knowsPayRewards();
    if (isActivityOpen(activity))
        openActivityWindow(knowsPay, activity);
    else
        mylib::showAlert("该活动已经结束", [activity] {
            SceneManager::notifyUpdateUI("activityEnded", activity);
            showActivityList();
        });
}

void showActivityList()
{
    if (!isOpen(Kind::normal))
        return;
    if (const auto list = SceneManager::createLayer("activitie_layer"))
        SceneManager::addLayer(list);
}

bool openNewYear(const Value& activity)
{
    if (!knowsActivities())
        return true;
    const Value open = ModeOpenManager::activitie_mode(Kind::newYear);
    const bool knowsShop = open.empty() || Actions::OptShopInfoReq();
    const bool knowsPay = !hasTotalPay() || Actions::TotalPayRewardInfoReq();
    if (open.empty() && !hasTotalPay())
        return false;
    if (Actions::ItemInfoReq() && knowsShop && knowsPay)
        openWindow("NY_activitie_mian_layer", {{"open", open}, {"activity", activity}});
    return true;
}

void openChristmas()
{
    if (!knowsActivities() || !isOpen(Kind::xmas))
        return;
    const bool knowsQuiz = !isOpen(Kind::xmas, event_ids::quiz) || Actions::XmasQuizInfoReq();
    const bool knowsPay = !isOpen(Kind::xmas, event_ids::rebate) || Actions::TotalPayRewardInfoReq();
    const bool hasShop
        = isOpen(Kind::xmas, event_ids::shopForCurrencies) || isOpen(Kind::xmas, event_ids::shopForItems);
    const bool knowsShop = !hasShop || Actions::OptShopInfoReq();
    if (Actions::EquipInfoReq() && Actions::ItemInfoReq() && knowsQuiz && knowsPay && knowsShop)
        openWindow("XMAS_activitie_mian_layer", {{"open", ModeOpenManager::activitie_mode(Kind::xmas)}});
}

}
