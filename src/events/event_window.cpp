#include "events/event_window.h"

#include <algorithm>
#include <utility>

#include "foundation/scenes/carry_over.h"
#include "foundation/scenes/scene_manager.h"

namespace {

constexpr double redDotInset = 5;
constexpr int redDot = 10; // its tag

}

EventWindow::EventWindow(std::string_view layout, std::string_view tabFrame)
    : BasicLayer(layout)
    , row(get<ScrollView>("ScrollView_Menu"), tabFrame)
{
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
}

void EventWindow::addPage(int activity, std::string_view icon, const std::shared_ptr<EventPage>& page)
{
    auto& button = row.add(icon, [this, tab = tabs.size() + 1] { select(tab); });
    auto& dot = button.make<Image>("Icon-Prompt-Point-ip.png");
    dot.setTag(redDot);
    dot.setPosition(button.size().width - redDotInset, button.size().height - redDotInset);
    dot.setVisible(page->hasNews());
    page->setVisible(false);
    get<ScrollView>("ScrollView_Main").add(page);
    tabs.push_back({activity, button, *page});
}

bool EventWindow::showPage(int activity)
{
    const auto tab = std::ranges::find(tabs, activity, &Tab::activity);
    if (tab == tabs.end())
        return false;
    select(std::size_t(tab - tabs.begin()) + 1);
    return true;
}

void EventWindow::showFirstPage()
{
    if (!tabs.empty())
        select(1);
}

void EventWindow::select(std::size_t tab)
{
    if (selected > 0)
        tabs[selected - 1].page.setVisible(false);
    if (const auto effect = celebration.lock())
        effect->removeSelf();
    selected = tab;
    const Tab& chosen = tabs[tab - 1];
    chosen.page.setVisible(true);
    row.frame(chosen.button);
}

void EventWindow::markNews()
{
    const Tab& tab = tabs.at(selected - 1);
    tab.button.child(redDot)->setVisible(tab.page.hasNews());
}

void EventWindow::celebrate(const std::shared_ptr<Node>& effect)
{
    celebration = inMiddle(*this, effect, {}, 1);
}

void EventWindow::updateUI(std::string_view event, const Value&)
{
    if (event == "updateItem")
        for (const Tab& tab : tabs)
            tab.page.thingsChanged();
}

void EventWindow::openPopup(const std::function<std::shared_ptr<Node>()>& make) const
{
    SceneManager::openLayer(make, z());
}

// Some pages read the same reply, which tells what was asked for last. So the new window is opened as the
// user would open it, with all that is asked on the way; until it is there this one stays in sight.
bool EventWindow::showAnew()
{
    if (const auto window = openAnew(selected > 0 ? tabs[selected - 1].activity : 0))
        carryOver(*this, *window);
    removeSelf();
    return true;
}
