/*
 * Puts tabs side by side at a fixed distance and moves a single highlight onto the chosen one.
 */
#include "events/activity/activity_tabs.h"

#include <utility>

namespace {

constexpr double width = 140, first = 55, height = 50;
constexpr Vec2 highlightShift{0, 3};

}

ActivityTabs::ActivityTabs(ScrollView& shownIn, std::string_view frame)
    : row(shownIn)
    , highlight(row.make<Image>(frame))
{
    highlight.setVisible(false);
}

Image& ActivityTabs::add(std::string_view icon, std::function<void()> choose)
{
    auto& tab = row.make<Image>(icon);
    tab.onTap(std::move(choose));
    tab.setPosition(first + width * count, height);
    tab.setTag(++count);
    // Three tabs lie at 55, 195 and 335, and the width of 390 leaves 55 behind the last, too.
    row.setInnerSize({width * (count - 1) + 2 * first, row.size().height});
    return tab;
}

void ActivityTabs::frame(const Node& tab)
{
    highlight.setVisible(true);
    highlight.setPosition(tab.position() + highlightShift);
    row.reveal(highlight);
}
