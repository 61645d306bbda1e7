// Texts as players see them: by character and not by byte, numbers in their shortest form, and
// patterns from the game's data filled in.
#pragma once

#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace text {

// Characters are UTF-8. A damaged or cut-off byte counts as one character, so any text will do.
std::size_t length(std::string_view text);
std::u32string characters(std::string_view text); // damaged ones as U+FFFD
std::string utf8(char32_t character);
// Counted from 1, both ends included; negative ones count from the end: sub(name, -2) is its last two.
std::string_view sub(std::string_view text, std::ptrdiff_t first, std::ptrdiff_t last = -1);
// How many bytes from the start are sound UTF-8.
std::size_t soundBytes(std::string_view text);

// "a,,b" has three parts, "" has one, which is empty.
std::vector<std::string_view> split(std::string_view text, std::string_view separator);
std::string_view trim(std::string_view text); // blanks, tabs and line ends
std::string replace(std::string_view text, std::string_view what, std::string_view with); // every one

// The parts are views into the text. Parts of a passing text, such as row["skills"].text(), are texts
// of their own: views would outlive it.
template <std::same_as<std::string> Passing>
std::string sub(Passing&& text, std::ptrdiff_t first, std::ptrdiff_t last = -1)
{
    return std::string(sub(std::string_view(text), first, last));
}

template <std::same_as<std::string> Passing> std::string trim(Passing&& text)
{
    return std::string(trim(std::string_view(text)));
}

template <std::same_as<std::string> Passing>
std::vector<std::string> split(Passing&& text, std::string_view separator)
{
    const std::vector<std::string_view> parts = split(std::string_view(text), separator);
    return {parts.begin(), parts.end()};
}

// Puts the n-th piece in the place of every "$n", all at one go: a piece may hold a "$" itself. The longest
// number that has a piece counts, so "$10" is the first piece and a 0 when there are only two.
std::string insert(std::string_view pattern, const std::vector<std::string>& pieces);

// A number in its shortest form, at most 14 digits, whatever the locale: 64, 0.5, 1e+20.
std::string number(double value);

// Fills in a pattern that came with the game's data: %d (drops fractions), %s, %f, %x and %%, with
// width (in characters), zeros, left alignment and decimals as in "%05.2f". A pattern that doesn't fit
// its values stays readable: what can't be filled in is left as written, and the log has a line about it.
std::string format(std::string_view pattern, std::initializer_list<Value> values);
std::string format(std::string_view pattern, const std::vector<Value>& values);

}
