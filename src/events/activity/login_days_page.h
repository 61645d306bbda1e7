// A new user gets something on each of his first days.
#pragma once

#include "events/activity/activity_page.h"
#include "events/claims.h"

class LoginDaysPage : public ActivityPage {
public:
    explicit LoginDaysPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    claims::State stateOf(int day) const;
    void addDay(int day);
    void claim(int day, Widget& button);

    const int days;
};
