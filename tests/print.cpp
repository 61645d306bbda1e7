/*
 * Turns a Value into JSON text for GoogleTest, which finds PrintTo by argument-dependent lookup.
 */
#include "print.h"

#include <ostream>

#include "core/json.h"

void PrintTo(const Value& value, std::ostream* out)
{
    *out << json::write(value);
}
