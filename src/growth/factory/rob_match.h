// A robbery is a match that the server has decided: the user watches it, and then finds himself in his
// factory.
#pragma once

#include "core/value.h"

namespace factory {

void rob(const Value& userId); // one of those whom the last search has found
void watch(const Value& past); // a reply with the report of a past robbery, or of a revenge

}
