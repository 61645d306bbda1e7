// Who rises quickly in his first month is given something for it.
#pragma once

#include "events/activity/activity_page.h"
#include "events/claims.h"

class LevelGiftsPage : public ActivityPage {
public:
    explicit LevelGiftsPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    claims::State stateOf(int gift) const; // counted from 1
    void showList();
    void claim();
};
