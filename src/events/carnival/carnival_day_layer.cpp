/*
 * Shows one day of the carnival, with a bar for changing days and three tabs: the daily gifts and
 * two classes of tasks. Choosing a day sets shownDay and goes back to the first tab, and showTab
 * then fills the list from the carnival's records. After new data has come, showAnew rebuilds the
 * records but keeps the day, the tab and the scrolled place.
 */
#include "events/carnival/carnival_day_layer.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/carnival/daily_gifts.h"
#include "events/carnival/day_tasks.h"

namespace {

constexpr int daysInSight = 5; // for those behind them the bar is scrolled to its end

// The tabs behind the gifts, and the class of the tasks that each lists.
struct TaskTab {
    std::string_view button;
    int kind;
};
constexpr TaskTab taskTabs[]{{"Button_17", 2}, {"Button_14", 3}};

// The tab takes its title from the last of its tasks and has none when the day lists no such
// tasks.
std::string titleOf(const std::vector<Carnival::Task>& tasks)
{
    return tasks.empty() ? "" : tasks.back().row["name"].text();
}

// The area keeps the page alive once it is added, so the reference returned is good only while the
// page stays there.
Widget& pageIn(ScrollView& area)
{
    const auto page = layouts::get("Scroll_Activitie_Menu.json");
    page->setAnchor({0, 0});
    page->setPosition(0, 0);
    area.add(page);
    return *page;
}

}

CarnivalDayLayer::CarnivalDayLayer(int day, std::function<void(Leads)> onClose)
    : BasicLayer("Scroll_Activitie_Frame.json")
    , closed(std::move(onClose))
    , dayBar(get<ScrollView>("ScrollView_Menu"))
    , days(dayBar)
    , page(pageIn(get<ScrollView>("ScrollView_Main")))
    , list(page.get<ScrollView>("ScrollView_Check_In"))
    , tabs({&page.get<Widget>("Button_21"), &page.get<Widget>("Button_17"), &page.get<Widget>("Button_14")},
          [this](int tab) { showTab(tab); })
{
    get<Widget>("Button_close").onTap([this] { close(Leads::back); });
    addDays();
    showDay(day);
    // Days 6 and 7 lie outside the visible part of the bar, so it is moved to its end for them.
    if (day > daysInSight)
        dayBar.jumpTo({.x = 100});
}

void CarnivalDayLayer::close(Leads where)
{
    removeSelf();
    closed(where);
}

void CarnivalDayLayer::addDays()
{
    for (int day = 1; day <= Carnival::days; ++day)
        days.add(text::format("Icon-Roll%d-ip.png", {day}), [this, day] {
            // Without this test a tap on the day already shown would throw the user back to the
            // first tab.
            if (day != shownDay)
                showDay(day);
        });
    lockDays();
}

void CarnivalDayLayer::lockDays()
{
    // The bar's children count from 1 in the order in which addDays put them in, so a child's
    // number is its day.
    for (int day = 1; day <= Carnival::days; ++day)
        setAvailable(dynamic_cast<Widget&>(*dayBar.child(day)), day <= carnival.reached);
}

bool CarnivalDayLayer::showAnew()
{
    // A new Carnival reads the kept reply again, and the locks are renewed because more days may
    // have opened.
    carnival = {};
    lockDays();
    // Has to be read before showTab, which scrolls the list back to the top.
    const double place = list.percentY();
    showTab(tabs.chosen());
    list.jumpTo({.y = place});
    return true;
}

void CarnivalDayLayer::showDay(int day)
{
    // Set before a tab is chosen, because showTab reads it to know whose gifts and tasks to list.
    shownDay = day;
    days.frame(*dayBar.child(day));
    for (const auto& [button, kind] : taskTabs)
        page.get<Widget>(button).get<Widget>("Text").setText(titleOf(Carnival::tasks(day, kind)));
    // The last day goes without the third tab.
    page.get<Widget>("Button_14").setVisible(day != Carnival::days);
    tabs.choose(1);
}

void CarnivalDayLayer::showTab(int tab)
{
    list.removeChildren();
    // The task tabs begin at 2, hence the offset: tab 2 takes the first entry, of class 2, and tab
    // 3 the second, of class 3.
    if (tab == 1)
        showDailyGifts(list, carnival, shownDay, [this] { close(Leads::away); });
    else
        showDayTasks(list, carnival, Carnival::tasks(shownDay, taskTabs[tab - 2].kind));
    list.lineUp(4);
    list.jumpTo({.y = 0});
}
