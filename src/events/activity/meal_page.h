// At noon and in the evening the user is given action points.
#pragma once

#include "events/activity/activity_page.h"

class MealPage : public ActivityPage {
public:
    explicit MealPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    struct Meal;
    static const Meal meals[2];

    void show(const Meal& meal);
    void eat(const Meal& meal);
};
