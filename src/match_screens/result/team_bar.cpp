/*
 * Finds a team's bar and number by name in the page and scales the bar. It keeps references into
 * the page, which has to outlive it.
 */
#include "match_screens/result/team_bar.h"

#include <string>

#include "core/value.h"

namespace {

const Node& sideOf(const Node& page, int team)
{
    return page.get<Widget>(team == 0 ? "Panel_Content_Data_A" : "Panel_Content_Data_B");
}

}

TeamBar::TeamBar(const Node& page, int team, std::string_view name)
    : bar(sideOf(page, team).get<Widget>(std::string(name) + "_DataBar"))
    , number(sideOf(page, team).get<Widget>(std::string(name) + "_Value"))
    , numberFollows(team == 1)
{
}

double TeamBar::layoutNumber() const
{
    return Value(number.text()).number();
}

void TeamBar::show(double amount, double full, std::string_view text)
{
    // The present width counts as full, so show works once per bar: 30 of 40 on a width of 200
    // leaves 150, and a following number moves 50 to the left.
    const Size whole = bar.size();
    const double width = full > 0 ? whole.width * amount / full : 0;
    bar.setSize({width, whole.height});
    number.setText(text);
    if (numberFollows)
        number.setPosition(number.position() - Vec2{whole.width - width, 0});
}
