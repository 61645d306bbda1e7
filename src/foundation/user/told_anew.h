// The server tells all of the user anew when an answer was lost, and when another day has begun. This
// compares it with what screens have read before.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "core/value.h"

namespace told_anew {

// A request wasn't answered. Its reply may still come, and what it changes counts as told anew, too.
void remember();
void begin();  // all is about to be told
void forget(); // the user has left before it was

// Whether this says something else than what is known. If not, that may stay: who holds a record of it then
// still holds what others read.
bool isNews(std::string_view key, const Value& known, const Value& told);

struct Difference {
    std::set<std::string, std::less<>> replies; // that say something else now
    bool isRicherOrPoorer = false;
};
Difference end(); // all has been told

}
