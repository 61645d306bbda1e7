// How failed tests show what they compare. Every test has this by the precompiled header: the parts of a
// program must agree on it.
#pragma once

#include <iosfwd>

class Value;
void PrintTo(const Value& value, std::ostream* out); // as JSON
