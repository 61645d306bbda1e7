// JSON text to Value and back.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/text.h"
#include "core/value.h"

namespace json {

struct Limits {
    std::size_t bytes = 64u << 20;
    int depth = 128;
};

// Null reads as absent. On damaged text there is no value, and `error` says what was expected and where.
struct Parsed {
    std::optional<Value> value;
    std::string error;
};
Parsed parse(std::string_view text, const Limits& limits = {});

// Empty lists and records are both written as [], a list's gaps as null, numbers as %.14g.
// Nothing else is between the tokens. Fields stand in record order.
std::string write(const Value& value);

using text::number; // as it is written here: 64, 0.5, 1e+20

}
