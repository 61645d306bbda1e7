// What the user is given for the money that he pays, or reads about it.
#pragma once

#include "events/activity/activity_page.h"

// Once, for his first payment.
class FirstRechargePage : public ActivityPage {
public:
    explicit FirstRechargePage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    void showButton();
    void claim();
};

// An advertisement.
class RechargePage : public ActivityPage {
public:
    explicit RechargePage(ActivitieMainLayer& shownIn);
};

// For what he has paid in all while the event runs, in tiers.
class RebatePage : public ActivityPage {
public:
    explicit RebatePage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    void addTier(const Value& id, const Value& tier);
    void claim(const Value& tier, Widget& button);

    Value records; // {key, value} for each tier that he has reached
};

// The same in diamonds, in rounds that the server sets up.
class RechargePresentPage : public ActivityPage {
public:
    explicit RechargePresentPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    void addRow(const Value& reward);
    void claim(const Value& reward, Widget& button);

    Value round; // nothing when none runs
};
