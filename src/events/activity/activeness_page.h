// Who is active gets points for it, and boxes that open at certain points. Both begin anew each day.
#pragma once

#include "engine/image.h"
#include "events/activity/activity_page.h"

class ActivenessPage : public ActivityPage {
public:
    explicit ActivenessPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    bool isReached(const Value& box) const; // a row of the table `vitality_shop`
    bool isTaken(const Value& id) const;
    void showPoints();
    void addBox(const Value& id, const Value& box);
    void showBox(const Value& id, const Value& box);
    void showTasks();
    void addTask(const Value& task, double progress, double target);
    void offerBox(const Value& id, const Value& box);
    void claim(const Value& id, const Value& box);

    double points = 0;
    Value boxes; // {key, value} for those that he can open or has opened: 2; nothing while the server hasn't
                 // told
};
