// How much gold the user is sold for diamonds.
#pragma once

#include <cmath>

namespace gold_exchange {

// Usually; some purchases bring twice as much.
inline double goldEach(double userLevel)
{
    return std::floor(std::pow(userLevel, 1.1) * 19.5 + 1582) * 10;
}

}
