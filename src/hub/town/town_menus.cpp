/*
 * Slides two menus in and out by scrolling their views between an empty half and a filled one. The
 * key's toggle records the user's choice in townMemory, while show merely moves the menus, so the
 * tutorial can use it without changing that choice.
 */
#include "hub/town/town_menus.h"

#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "hub/town/town_memory.h"

namespace {

constexpr double sliding = 0.5; // seconds

// A menu fills one half of what its view can show; the other half is empty.
void fill(ScrollView& view, std::string_view menu, Size halves)
{
    view.setInnerSize({view.size().width * halves.width, view.size().height * halves.height});
    const auto content = layouts::get(menu);
    content->setAnchor({0, 0});
    // For halves {2, 1} and a view 600 wide, the content starts at 600 of 1200, so 0 percent shows
    // the empty half and 100 the menu. For {1, 2} it starts at 0 and the spare half is vertical.
    content->setPosition(view.size().width * (halves.width - 1), 0);
    view.add(content);
    view.setTouchable(false);
    view.setInertia(false);
}

}

TownMenus::TownMenus(const Node& layout)
    : lower(layout.get<ScrollView>("ScrollView_BottomMenu"))
    , upper(layout.get<ScrollView>("ScrollView_BottomMenu_0"))
    , key(layout.get<Button>("Button_Menu"))
{
    fill(lower, "Panel_Menu.json", {2, 1});
    fill(upper, "Panel_Menu2.json", {1, 2});
    key.onTap([this] { toggle(); });
    key.setHighlighted(!townMemory().isButtonScroll);
}

void TownMenus::show(bool on, double seconds)
{
    const double percent = on ? 100 : 0;
    lower.scrollTo({.x = percent}, seconds);
    upper.scrollTo({.y = percent}, seconds);
}

void TownMenus::toggle()
{
    stage::ignoreDoubleClick();
    bool& areOut = townMemory().isButtonScroll;
    areOut = !areOut;
    key.setHighlighted(!areOut);
    show(areOut, sliding);
}
