// A sponsor gives the user gold when he gets in touch with him on two days.
#pragma once

#include "events/activity/activity_page.h"

class SponsorPage : public ActivityPage {
public:
    explicit SponsorPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override; // the sponsor can be contacted now

private:
    void showState();
    void contact();

    Value contacts, last; // how many there were, and when; nothing while the server hasn't told
};
