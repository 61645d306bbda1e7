/*
 * Keeps the list of open activities for a season's window and leads to their pages.
 */
#include "events/seasons/season_layer.h"

#include <string>
#include <utility>

#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"

SeasonLayer::SeasonLayer(std::string_view layout, Value openActivities)
    : EventWindow(layout, "XMAS-9slice-Select-Activity-Red-ip.png")
    , open(std::move(openActivities))
{
}

bool SeasonLayer::isOpen(int activity) const
{
    // The ids are texts, so the number is converted first; positions count from 1.
    return mylib::index(open, std::to_string(activity)) > 0;
}

void SeasonLayer::jumpTo(int activity)
{
    if (!showPage(activity))
        tips_layer::createFadeTips("该活动未开放或已过期");
}
