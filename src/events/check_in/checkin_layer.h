// Signing in: the month's calendar, and beside it the rounds for days on which the user has paid.
// eventWindows::openCheckIn asks for what it shows and opens it.
#pragma once

#include <memory>
#include <string>

#include "events/check_in/luxury_rounds.h"
#include "events/check_in/sign_calendar.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class CheckinLayer : public BasicLayer {
public:
    CheckinLayer();

    void onEnter() override;

private:
    void showTab(int tab);
    void followDay();
    void hearOfSigning(const std::shared_ptr<Widget>& cell, const Value& reward);
    void showSuccess(const std::shared_ptr<Widget>& cell);
    void close();

    void pointAt(const Node& target) const;
    void leadOut() const;

    ScrollView &monthList, &luxuryList;
    Widget& closeButton;
    SignCalendar calendar;
    LuxuryRounds rounds;
    Tabs tabs;
    std::string day; // for which it is shown
};
