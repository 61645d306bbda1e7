// The stored form of the design tables: a mark and a zlib stream of JSON text.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace datafile {

std::string pack(std::string_view json);

// The table's JSON text; none for files of another form, or damaged ones.
std::optional<std::string> unpack(std::string_view stored);

// Only the zlib stream in it, as the native bridge hands it out.
std::optional<std::string_view> stream(std::string_view stored);

}
