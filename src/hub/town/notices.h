// The notices that scroll over the town: what other managers have achieved, and what the makers want to tell.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/value.h"

// All times are the server's, in seconds.
class Notices {
public:
    // Takes in what the server has sent. Each notice is repeated at its interval, from now on.
    void plan(const Value& rows, double now);
    void skipUntil(double now);                  // what was due before is not shown any more
    std::optional<std::string> next(double now); // the one that has been due for longest, if any is

private:
    struct Planned {
        std::string text;
        double due, interval, times; // `times` are left
    };
    std::vector<Planned> planned;
};
