/*
 * Builds the New Year window from a table of activities, adding a page for those that are open,
 * and holds what the pages share. The pages read the two counts and the activities while they are
 * being built, so these are set before the constructor's body runs. Later the pages change the
 * counts themselves or through countIn, and upBagCount brings them to the labels.
 */
#include "events/seasons/new_year_layer.h"

#include <string>

#include "core/text.h"
#include "events/seasons/new_year_pages.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/thing_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "hub/mode_open_manager.h"

namespace {

using ModeOpenManager::activitie_mode, ModeOpenManager::Kind;
using thing_ids::firecracker, thing_ids::redBag;

// Gives the makers of all pages one signature, so that the table below can hold them as plain
// function pointers.
template <class Page> std::shared_ptr<EventPage> pageOf(NewYearLayer& window)
{
    return std::make_shared<Page>(window);
}

// In the order of the tabs.
constexpr struct {
    int activity;
    std::string_view icon;
    std::shared_ptr<EventPage> (*page)(NewYearLayer& window);
} kinds[]{
    {event_ids::springDays, "Icon-Neck-Redenvelope-ip.png", pageOf<SpringDaysPage>},
    {event_ids::shopForItems, "Icon-Redenvelope-ip.png", pageOf<RedBagPage>},
    {event_ids::rankings, "Icon-Thecustomjerseys-ip.png", pageOf<RankingPage>},
    {eventWindows::totalPayActivity, "Icon-Activity-Recharge-Rebate-ip.png", pageOf<DailyRechargePage>},
};

// Rewards for what was paid are no event of the season, but have a page here.
Value withPayments(const Value& open)
{
    // A new list, so that adding the payments' id leaves the one from activitie_mode as it was.
    // The id is added as text because isOpen compares texts.
    const Value all = Value::list();
    for (const Value& activity : open)
        all.push(activity);
    if (eventWindows::hasTotalPay())
        all.push(std::to_string(eventWindows::totalPayActivity));
    return all;
}

}

NewYearLayer::NewYearLayer(const Value& activity)
    : SeasonLayer("NY_Activitie_Frame.json", withPayments(activitie_mode(Kind::newYear)))
    , redBagCount(kept::itemCount(redBag))
    , itemBoomCount(kept::itemCount(firecracker))
    , activities(SceneManager::getKeepData("ActivityInfoRes"))
{
    get<Widget>("Button_Left").setVisible(false);
    get<Widget>("Button_Right").setVisible(false);
    for (const auto& [id, icon, page] : kinds)
        if (isOpen(id))
            addPage(id, icon, page(*this));
    // An activity that is closed or unknown has no page, and then the window starts with its first
    // one.
    if (!showPage(activity.integer()))
        showFirstPage();
}

void NewYearLayer::upBagCount() const
{
    maybe<Widget>("Label_Red_Bag_Number").setText(text::number(redBagCount));
    maybe<Widget>("Label_Red_Boom_Number").setText(text::number(itemBoomCount));
}

void NewYearLayer::countIn(const Value& rewards)
{
    // A reward of 3 red bags adds 3 to redBagCount. Rewards with other ids are passed over, so
    // callers can hand in a mixed list.
    for (const Value& reward : rewards)
        if (const int id = reward["res_id"].integer(); id == redBag || id == firecracker)
            (id == redBag ? redBagCount : itemBoomCount) += reward["res_val"].number();
    upBagCount();
}
