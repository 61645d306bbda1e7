// JSON text to Value and back.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"

namespace json {

struct Limits {
    std::size_t bytes = 64u << 20;
    int depth = 128;
};

// Null reads as absent. On damaged text there is no value, and `error` says where and what is wrong.
struct Parsed {
    std::optional<Value> value;
    std::string error;
};
Parsed parse(std::string_view text, const Limits& limits = {});

// Without blanks, fields in record order, numbers as text::number gives them. Empty lists and records are
// both written as [], a list's gaps as null.
std::string write(const Value& value);

}
