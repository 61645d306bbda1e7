// How far the user is on his way to the next VIP level.
#pragma once

#include <optional>
#include <string>

int highestVipLevel();
double vipExperienceFor(int level); // in all, since his first payment

struct VipProgress {
    VipProgress(); // of now, by what the server has last told

    int level;               // may be beyond the highest one that the tables know
    std::optional<int> next; // none when there is no higher one
    double missing = 0;      // experience until then
    double percent = 100;    // of what the next level needs
    std::string text;        // "350/500", or "9000/MAX"
};
