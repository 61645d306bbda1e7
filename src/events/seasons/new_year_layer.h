// The events of the New Year. eventWindows::openNewYear asks for what the pages show and opens it.
#pragma once

#include "events/seasons/season_layer.h"

class NewYearLayer : public SeasonLayer {
public:
    // {open: their ids, as texts, activity: the one whose page is shown; without it the first}
    explicit NewYearLayer(const Value& argument);

    // What the user has of these, as far as the window knows: the kept items stay as they are.
    double redBagCount, itemBoomCount;
    void upBagCount() const;            // shows it in the shop, when that is on
    void countIn(const Value& rewards); // those among them, of a list of {res_id, res_val}

    const Value activities; // the activity.ActivityInfoRes at the time of opening

private:
    void openAnew(int activity) const override
    {
        openAs("NY_activitie_mian_layer", ModeOpenManager::Kind::newYear, activity);
    }
};
