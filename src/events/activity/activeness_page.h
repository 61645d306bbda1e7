// Who is active gets points for it, and boxes that open at certain points. Both begin anew each day.
#pragma once

#include <memory>

#include "engine/widgets/image.h"
#include "events/activity/activity_page.h"

class ActivenessPage : public ActivityPage {
public:
    explicit ActivenessPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    static bool isReached(const Value& box); // a row of the table `vitality_shop`
    bool isTaken(const Value& id) const;
    void showPoints();
    void addBox(const Value& id, const Value& box);
    void showBox(const Value& id, const Value& box);
    void showTasks();
    void addTask(const Value& task, double progress, double target);
    std::shared_ptr<Node> offerOf(const Value& id, const Value& box);
    void claim(const Value& id, const Value& box);

    Value boxes; // {key, value} for those that he can open or has opened: 2; nothing while the server hasn't
                 // told
};
