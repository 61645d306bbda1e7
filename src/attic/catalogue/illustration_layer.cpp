/*
 * Shows the catalogue as pages of a grid, chosen by tab and filter. A tap on a tab runs open,
 * which sets the page and goes on to its first filter; filter fetches the ids and hands them to
 * list, which fills the grid out of sight and shows it after a short wait. Both filter and list
 * read page, so it has to be set before they run.
 */
#include "attic/catalogue/illustration_layer.h"

#include <array>
#include <string>

#include "attic/catalogue/cells.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"

namespace {

// In the order of catalogue::Page, because the index of a tab is cast to it.
constexpr std::array<std::string_view, 4> tabNames{
    "Cut_Page_Qiuyuan", "Cut_Page_Wujiang", "Cut_Page_Zhuangbei", "Cut_Page_Shenzhuang"};
constexpr int filterBoxes = 8;
constexpr std::size_t perPage = 15;
constexpr double lockedSeconds = 0.1;  // after a tap, for those beside it too
constexpr double hiddenSeconds = 0.31; // while the grid is made anew

// The timer's callback keeps a reference to the vector, not a copy, so the vector must outlive the
// wait. Both callers pass a member of the screen.
template <class Kind> void lockForAMoment(Node& screen, const std::vector<Kind*>& widgets)
{
    const auto allow = [&widgets](bool on) {
        for (Kind* const widget : widgets)
            widget->setTouchable(on);
    };
    allow(false);
    screen.after(lockedSeconds, [allow] { allow(true); });
}

}

IllustrationLayer::IllustrationLayer()
    : BasicLayer("Illustrations.json")
    , grid(get<PageView>("ScrollView"))
    , counter(get<Widget>("Slice9_Data_Background"))
{
    cUIProperty::createUserPropertyOn(*this);
    for (std::size_t n = 0; n < tabNames.size(); ++n) {
        tabs.push_back(&get<Image>(tabNames[n]));
        tabs.back()->onTap([this, n] { open(catalogue::Page(n)); });
    }
    for (std::size_t n = 0; n < filterBoxes; ++n) {
        boxes.push_back(&get<CheckBox>(text::format("Panel_equip_buttons/CheckBox_%d", {int(n) + 1})));
        boxes.back()->onTap([this, n] { filter(n); });
    }
    grid.onTurned([this](int) { showPlace(); });
    get<Widget>("Button_Left").onTap([this] { turn(-1); });
    get<Widget>("Button_Right").onTap([this] { turn(1); });
    get<Widget>("Button_Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    open(catalogue::Page::players);
}

void IllustrationLayer::open(catalogue::Page chosen)
{
    lockForAMoment(*this, tabs);
    page = chosen;
    for (std::size_t n = 0; n < tabs.size(); ++n)
        tabs[n]->setPicture(n == std::size_t(page) ? "Select-CutPage-ip.png" : "Select-CutPage-None-ip.png");
    filter(0);
}

void IllustrationLayer::filter(std::size_t chosen)
{
    lockForAMoment(*this, boxes);
    const auto filters = catalogue::filters(page);
    for (std::size_t n = 0; n < boxes.size(); ++n) {
        boxes[n]->setVisible(n < filters.size());
        boxes[n]->setChecked(n == chosen);
        if (n < filters.size())
            boxes[n]->get<Widget>("Text").setText(filters[n].name);
    }
    // The index must lie within the page's filters: open passes 0, so each page needs at least
    // one.
    list(catalogue::entries(page, filters[chosen]));
}

void IllustrationLayer::list(const std::vector<Value>& entries)
{
    grid.removePages();
    std::shared_ptr<Widget> places;
    // The test for n == 0 lets an empty list through once, so that the grid still gets a page.
    // With 16 entries a page begins at n = 0 and at n = 15, and the last entry goes to Place_1 of
    // the second.
    for (std::size_t n = 0; n == 0 || n < entries.size(); ++n) {
        if (n % perPage == 0)
            grid.addPage(places = layouts::get("New_Page.json"));
        if (n < entries.size())
            places->get<Widget>(text::format("Place_%d", {int(n % perPage) + 1}))
                .add(catalogue::makeCell(page, entries[n]));
    }
    grid.setVisible(false);
    counter.setVisible(false);
    // Taps are locked for 0.1 seconds but the grid is hidden for 0.31, so another filling can
    // begin during the wait; the older timer would then show the grid too early.
    appearance.cancel();
    appearance = after(hiddenSeconds, [this] {
        grid.setVisible(true);
        counter.setVisible(true);
        grid.turnTo(0, 0);
        showPlace();
    });
}

void IllustrationLayer::turn(int pages)
{
    grid.turnTo(grid.currentPage() + pages);
}

void IllustrationLayer::showPlace()
{
    counter.get<Widget>("Number").setText(text::format("%d/%d", {grid.currentPage() + 1, grid.pageCount()}));
}
