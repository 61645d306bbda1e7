// An image in memory, and its way from and to PNG.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> rgba; // straight alpha, rows from the top
    bool isOpaque = false;          // when it comes from a file without alpha

    // None for anything that is not a whole PNG, or one too large to be shown (over 8192 pixels a side).
    static std::optional<Pixels> fromPng(std::string_view bytes);
    // Only its size, which takes no time. The whole file has to be there, but what is in it may be damaged.
    static std::optional<Pixels> sizeFromPng(std::string_view bytes);
    std::string toPng() const;
};
