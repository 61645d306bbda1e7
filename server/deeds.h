// What missions and achievements ask of a user. Each condition has a number, with which the tables name it:
// "23,5" are five matches of the league in a day. Some are read from what he has, others are deeds that are
// counted; deeds.cpp lists them all.
#pragma once

#include <string_view>

#include "server/user.h"

namespace server {

// A condition as the tables write it.
struct Goal {
    explicit Goal(const Value& condition);

    int kind, target;

    bool isReached(const User& user) const;
    int progress(const User& user) const; // what the user is told of it, as 3 of 5 matches
};

// A task with such a goal, as messages tell it. It pays once.
Value toldTask(const User& user, const Value& id, const Value& task, bool isPaid);
int activePoints(const User& user); // of this day, for the tasks of the table `vitality`

// After every request that was granted. He hears at once when that has finished a mission of the day.
void countDeeds(const User& user, std::string_view message, const Value& request, const Value& reply);

}
