/*
 * Wraps JSON text as a seven-byte mark and its deflated bytes, and takes it apart again, with one
 * mark check for both ways of reading.
 */
#include "core/datafile.h"

#include "core/codecs.h"

namespace datafile {

namespace {

constexpr std::string_view mark = "TABLE1\n";

}

std::string pack(std::string_view json)
{
    return std::string(mark) + codecs::deflate(json);
}

std::optional<std::string> unpack(std::string_view stored)
{
    const auto packed = stream(stored);
    return packed ? codecs::inflate(*packed) : std::nullopt;
}

std::optional<std::string_view> stream(std::string_view stored)
{
    if (!stored.starts_with(mark))
        return std::nullopt;
    // Points into the caller's bytes, so it lasts no longer than they do.
    return stored.substr(mark.size());
}

}
