// At noon and in the evening the user is given action points.
#pragma once

bool isMealTime(double serverTime); // and he hasn't had them yet

namespace meals {

inline constexpr int lunch = 1501, supper = 1502; // in the table `reward_task`

struct Times {
    int from, to; // minutes after midnight, on the device's clock

    bool hold(double serverTime) const; // both ends included
};
Times timesOf(int meal);

bool isTaken(int meal); // today

}
