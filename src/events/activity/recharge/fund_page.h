// Who buys the fund is paid it back several times over, as he rises.
#pragma once

#include "events/activity/activity_page.h"
#include "events/claims.h"

class FundPage : public ActivityPage {
public:
    explicit FundPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    bool isBought() const;
    claims::State stateOf(int payment) const; // counted from 1
    void showBuying();
    void showPayments();
    void claim(int payment, Widget& button);
    void buy();
};
