// The events of the New Year. eventWindows::openNewYear asks for what the pages show and opens it.
#pragma once

#include "events/seasons/season_layer.h"
#include "hub/town/event_windows.h"

class NewYearLayer : public SeasonLayer {
public:
    explicit NewYearLayer(const Value& activity); // whose page is shown; without it the first

    // What the user has of these, as far as the window knows: the kept items stay as they are.
    double redBagCount, itemBoomCount;
    void upBagCount() const;            // shows it in the shop, when that is on
    void countIn(const Value& rewards); // those among them, of a list of {res_id, res_val}

    const Value activities; // the activity.ActivityInfoRes at the time of opening

private:
    std::shared_ptr<Node> openAnew(int activity) const override
    {
        return eventWindows::openNewYear(activity);
    }
};
