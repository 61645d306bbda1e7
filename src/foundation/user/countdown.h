// A wait that the server has told of. It goes by real time, also while the device sleeps or the game is busy.
#pragma once

#include <algorithm>

#include "foundation/user/user_data.h"

class Countdown {
public:
    Countdown() = default; // over
    explicit Countdown(double seconds)
        : end(cUserData::serverNow() + seconds)
    {
    }

    int left() const { return int(std::max(0.0, end - cUserData::serverNow())); } // seconds

private:
    double end = 0; // in the server's time
};
