// What things are worth to somebody who compares offers: as many diamonds as they cost at the cheapest place
// that he has seen so far.
#pragma once

#include <map>
#include <string>

#include "core/value.h"

namespace server {

struct Offer {
    std::string message; // the request that takes it
    Value request;
    int currency = 0;
    double price = 0;
    Value things; // {res_id, res_val}
};

class Market {
public:
    void look(const Offer& offer);
    double worthOf(int thing) const;

private:
    void compare();

    std::map<int, std::map<int, double>> lowest; // price of one thing, by the currency and the thing
    std::map<int, double> worths;
};

}
