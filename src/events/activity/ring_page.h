// Three materials are forged into a championship ring, one for each time that the event runs.
#pragma once

#include <memory>
#include <vector>

#include "events/activity/activity_page.h"

class RingPage : public ActivityPage {
public:
    explicit RingPage(ActivitieMainLayer& shownIn);

    void thingsChanged() override { showMaterials(); }

private:
    struct Offer {
        int id;
        Value row; // of the table `operations_shop`
        std::shared_ptr<Widget> cell;
    };

    void showPeriods();
    void addOffers();
    void showMaterials();
    void refresh(); // when he has got or used some
    void offerExchange(const Offer& offer);
    void exchange(int id);
    void openRuneStones();

    std::vector<Offer> offers;
    bool exchanged = false; // this time
};
