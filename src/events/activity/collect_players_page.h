// Who owns certain players is given something for each.
#pragma once

#include "events/activity/activity_page.h"

class CollectPlayersPage : public ActivityPage {
public:
    explicit CollectPlayersPage(ActivitieMainLayer& shownIn);

    bool hasNews() const override;

private:
    void addPlayer(const Value& id, const Value& row);
    void claim(const Value& id, Widget& button);

    const Value states; // {key, value} by row: 1 can be claimed, 2 has been
};
