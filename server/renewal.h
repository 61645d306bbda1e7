// What a new version of the start data brings to a world that began with an older one.
#pragma once

#include <string>
#include <vector>

#include "core/value.h"

namespace server {

// The start data of one owner: as the world has last seen them, as they are now, and these filled in.
struct StartData {
    Value before, now, filled;
};

// Adds what has come to the start data and is missing in the records. With `follows`, a value that nobody has
// changed takes its new one, too. Gives the paths of what can't be brought in.
std::vector<std::string> renew(const Value& records, const StartData& start, bool follows);

}
