/*
 * Handles UTF-8 text by character, writes numbers in a short form and fills values into patterns.
 * characterBytes() decides what one sound character is; eachCharacter() walks a text with it and
 * hands out a damaged byte as a character of its own, and length(), characters() and sub() are
 * built on that walk. For a pattern, fill() goes from one % to the next: readPlaceholder() reads
 * what is wanted, filledIn() turns the value into text or refuses it, and padded() brings it to
 * its width. No state is kept between calls.
 */
#include "core/text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <span>

#include "core/log.h"

namespace text {

namespace {

// Bytes of the character at the text's start; 0 if it is damaged, cut off or none.
std::size_t characterBytes(std::string_view text)
{
    // Reads past the end as 0, which is no continuation byte, so a cut-off character fails the
    // same test as a damaged one.
    const auto byte
        = [text](std::size_t n) { return n < text.size() ? static_cast<unsigned char>(text[n]) : 0u; };
    const unsigned lead = byte(0);
    if (lead < 0x80)
        return text.empty() ? 0 : 1;
    // Bytes from 0x80 to 0xc1 and from 0xf5 upwards can't begin a character: they get size 0, skip
    // the loop and come out as 0.
    const std::size_t size = lead >= 0xc2 && lead < 0xe0 ? 2
        : lead >= 0xe0 && lead < 0xf0                    ? 3
        : lead >= 0xf0 && lead < 0xf5                    ? 4
                                                         : 0;
    for (std::size_t n = 1; n < size; ++n)
        if ((byte(n) & 0xc0) != 0x80)
            return 0;
    // Longer than needed, halves of UTF-16 pairs, and beyond the last character there is.
    const bool misfit = (lead == 0xe0 && byte(1) < 0xa0) || (lead == 0xed && byte(1) >= 0xa0)
        || (lead == 0xf0 && byte(1) < 0x90) || (lead == 0xf4 && byte(1) >= 0x90);
    return misfit ? 0 : size;
}

// Calls back with each character's bytes.
template <class Callback> void eachCharacter(std::string_view text, const Callback& callback)
{
    while (!text.empty()) {
        // At least one byte is taken even when none is sound; a damaged byte would otherwise hold
        // the loop here forever.
        const std::string_view character = text.substr(0, std::max<std::size_t>(characterBytes(text), 1));
        callback(character);
        text.remove_prefix(character.size());
    }
}

char32_t decode(std::string_view character)
{
    constexpr char32_t damaged = 0xfffd;
    const auto lead = static_cast<unsigned char>(character.front());
    if (character.size() == 1)
        return lead < 0x80 ? lead : damaged;
    // A longer character leaves fewer bits of its code in the first byte: 5, 4 or 3 for 2, 3 or 4
    // bytes. For c3 a9 that is c3 & 1f = 3, then 3 << 6 | 29 = e9.
    char32_t code = lead & (0x7fu >> character.size());
    for (const char next : character.substr(1))
        code = code << 6 | (static_cast<unsigned char>(next) & 0x3fu);
    return code;
}

}

std::size_t length(std::string_view text)
{
    std::size_t count = 0;
    eachCharacter(text, [&count](std::string_view) { ++count; });
    return count;
}

std::u32string characters(std::string_view text)
{
    std::u32string all;
    eachCharacter(text, [&all](std::string_view character) { all += decode(character); });
    return all;
}

std::string utf8(char32_t character)
{
    if (character < 0x80)
        return {char(character)};
    const std::size_t size = character < 0x800 ? 2 : character < 0x10000 ? 3 : 4;
    std::string bytes(size, '\0');
    // Six bits at a time come off the low end, so the bytes fill from the back. The code 20ac
    // gives ac, then 82, and the 2 that is left goes into the first byte, e2.
    for (std::size_t n = size - 1; n > 0; --n, character >>= 6)
        bytes[n] = char(0x80 | (character & 0x3f));
    // 0xf00 moved right by the size leaves as many leading ones in the low byte as the character
    // has bytes: c0, e0 or f0.
    bytes[0] = char((0xf00u >> size & 0xff) | character);
    return bytes;
}

std::string_view sub(std::string_view text, std::ptrdiff_t first, std::ptrdiff_t last)
{
    // Counting walks the whole text, so it is done only for negative ends. With five characters, a
    // first of -2 becomes 5 - 2 + 1 = 4 and a last of -1 becomes 5.
    const auto count = first < 0 || last < 0 ? std::ptrdiff_t(length(text)) : 0;
    first = std::max<std::ptrdiff_t>(first < 0 ? count + first + 1 : first, 1);
    last = last < 0 ? count + last + 1 : last;
    std::ptrdiff_t n = 0;
    // Both begin at the text's end: a first beyond it gives an empty view, and a last beyond it
    // takes all the rest.
    std::size_t start = text.size();
    std::size_t end = text.size();
    std::size_t at = 0;
    eachCharacter(text, [&](std::string_view character) {
        ++n;
        if (n == first)
            start = at;
        if (n == last + 1)
            end = at;
        at += character.size();
    });
    // With a last before the first, 0 included, end could lie before start and the length would
    // wrap around.
    return first <= last ? text.substr(start, end - start) : std::string_view();
}

std::size_t soundBytes(std::string_view text)
{
    std::size_t sound = 0;
    // characterBytes() gives 0 at the end of the text as well as at damage, so one test ends the
    // loop for both.
    while (const std::size_t bytes = characterBytes(text.substr(sound)))
        sound += bytes;
    return sound;
}

std::vector<std::string_view> split(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> parts;
    // An empty separator would be found again and again without shortening the text, so the text
    // stays one part.
    if (!separator.empty()) {
        for (std::size_t next = text.find(separator); next != text.npos; next = text.find(separator)) {
            parts.push_back(text.substr(0, next));
            text.remove_prefix(next + separator.size());
        }
    }
    parts.push_back(text);
    return parts;
}

std::string_view trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(blanks);
    // A text of blanks alone has no first position, and substr() would throw on npos.
    if (first == text.npos)
        return {};
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// Splits first and joins afterwards, so a replacement that contains what is searched for isn't
// replaced again. With nothing to search for, the text comes back unchanged.
std::string replace(std::string_view text, std::string_view what, std::string_view with)
{
    std::string replaced;
    const std::vector<std::string_view> parts = split(text, what);
    for (std::size_t n = 0; n < parts.size(); ++n)
        (replaced += n == 0 ? std::string_view() : with) += parts[n];
    return replaced;
}

std::string insert(std::string_view pattern, const std::vector<std::string>& pieces)
{
    std::string whole;
    while (!pattern.empty()) {
        std::size_t piece = 0, length = 1; // of what is read now
        for (std::size_t at = 1, number = 0; pattern[0] == '$' && at < pattern.size(); ++at) {
            if (pattern[at] < '0' || pattern[at] > '9')
                break;
            number = number * 10 + std::size_t(pattern[at] - '0');
            // No piece has the number 0, and a number past the last piece can only grow, so
            // stopping here also keeps it from overflowing. With two pieces, "$10" has already
            // noted piece 1 and leaves the 0 for the next round.
            if (number == 0 || number > pieces.size())
                break;
            piece = number;
            length = at + 1;
        }
        whole += piece ? std::string_view(pieces[piece - 1]) : pattern.substr(0, 1);
        pattern.remove_prefix(length);
    }
    return whole;
}

std::string number(double value)
{
    std::array<char, 32> letters;
    char* const end = letters.data() + letters.size();
    constexpr double exact = 1e14; // every whole number below has at most 14 digits
    const bool minusZero = value == 0 && std::signbit(value); // printed as -0 by every peer
    // Below the bound the cast is exact. NaN and the infinities fail the comparison and take the
    // general form, which writes 1e14 itself as 1e+14 and 0.1 + 0.2 as 0.3.
    if (std::abs(value) < exact && value == std::trunc(value) && !minusZero)
        return {letters.data(), std::to_chars(letters.data(), end, static_cast<long long>(value)).ptr};
    return {letters.data(), std::to_chars(letters.data(), end, value, std::chars_format::general, 14).ptr};
}

namespace {

// What stands between % and its letter, as in %-5d or %06.2f.
struct Placeholder {
    bool left = false;
    bool zeros = false;
    std::size_t width = 0;
    std::optional<int> decimals;
    // One of d, s, f, x and %, or 0 when none of them was found.
    char kind = 0;
    std::size_t bytes = 1; // with the %
};

// Up to two digits: no data makes a text a million wide.
int smallNumber(std::string_view pattern, std::size_t& at)
{
    int number = 0;
    for (int digits = 0; digits < 2 && at < pattern.size() && pattern[at] >= '0' && pattern[at] <= '9';
         ++digits)
        number = number * 10 + (pattern[at++] - '0');
    return number;
}

// Expects the % at the front. "%05.2f" gives zeros, width 5, two decimals, kind f and 6 bytes.
// Without a known letter only the % counts as read and the rest goes out as plain text, as with
// "%100d", where a third digit stands in the letter's place.
Placeholder readPlaceholder(std::string_view pattern)
{
    Placeholder found;
    std::size_t at = 1;
    for (; at < pattern.size() && (pattern[at] == '-' || pattern[at] == '0'); ++at)
        (pattern[at] == '-' ? found.left : found.zeros) = true;
    found.width = std::size_t(smallNumber(pattern, at));
    if (at < pattern.size() && pattern[at] == '.')
        found.decimals = smallNumber(pattern, ++at);
    if (at < pattern.size() && std::string_view("dsfx%").find(pattern[at]) != std::string_view::npos) {
        found.kind = pattern[at];
        found.bytes = at + 1;
    }
    return found;
}

// A sign, 309 digits, the point and at most 99 decimals make 410 letters, which the buffer holds.
std::string fixed(double value, int decimals)
{
    std::array<char, 512> letters; // the largest number has 309 digits
    const auto end = std::to_chars(
        letters.data(), letters.data() + letters.size(), value, std::chars_format::fixed, decimals);
    return {letters.data(), end.ptr};
}

// The value must be at least 0 and below 2 to the power of 64, which filledIn() checks first:
// beyond that the cast is undefined. Sixteen digits are then enough.
std::string hexadecimal(double value)
{
    std::array<char, 16> letters;
    const auto whole = std::uint64_t(value);
    return {letters.data(), std::to_chars(letters.data(), letters.data() + letters.size(), whole, 16).ptr};
}

// None when the value is of the wrong kind.
std::optional<std::string> filledIn(const Placeholder& place, const Value& value)
{
    if (place.kind == 's') {
        if (value.kind() != Value::Kind::text && value.kind() != Value::Kind::number)
            return {};
        const std::string whole = value.text();
        return place.decimals ? std::string(sub(whole, 1, *place.decimals)) : whole;
    }
    // A text that reads as a number counts as one; NaN stands for anything else and is refused
    // below.
    const double number = value.number(std::numeric_limits<double>::quiet_NaN());
    if (!std::isfinite(number))
        return {};
    if (place.kind == 'f')
        return fixed(number, place.decimals.value_or(6));
    if (place.kind == 'd')
        return fixed(std::trunc(number) + 0.0, 0); // + 0.0 makes -0 a 0
    constexpr double tooLarge = 0x1p64;
    return number >= 0 && number < tooLarge ? std::optional(hexadecimal(number)) : std::nullopt;
}

// Zeros go between the sign and the digits: -42 in "%05d" becomes "-0042". Left alignment wins
// over zeros, and a text is padded with blanks only.
std::string padded(std::string text, const Placeholder& place)
{
    const std::size_t now = length(text);
    if (now >= place.width)
        return text;
    const std::size_t missing = place.width - now;
    if (place.left)
        return text.append(missing, ' ');
    if (place.zeros && place.kind != 's')
        return text.insert(text.starts_with('-') ? 1 : 0, missing, '0');
    return text.insert(0, missing, ' ');
}

std::string fill(std::string_view pattern, std::span<const Value> values)
{
    std::string text;
    std::size_t used = 0;
    bool fits = true;
    std::string_view rest = pattern;
    for (std::size_t next = rest.find('%'); next != rest.npos; next = rest.find('%')) {
        text += rest.substr(0, next);
        rest.remove_prefix(next);
        const Placeholder place = readPlaceholder(rest);
        if (place.kind == '%') {
            text += '%';
        } else {
            const bool known = place.kind != 0 && used < values.size();
            const auto filled = known ? filledIn(place, values[used]) : std::nullopt;
            // A value of the wrong kind still uses up its turn, so that later placeholders keep
            // theirs: "%d of %d" with "x" and 3 becomes "%d of 3".
            used += place.kind != 0;
            fits = fits && filled;
            text += filled ? padded(*filled, place) : std::string(rest.substr(0, place.bytes));
        }
        rest.remove_prefix(place.bytes);
    }
    if (!fits || used != values.size())
        logging::write("pattern and values don't fit: " + std::string(pattern));
    return text += rest;
}

}

std::string format(std::string_view pattern, std::initializer_list<Value> values)
{
    return fill(pattern, std::span(values.begin(), values.size()));
}

std::string format(std::string_view pattern, const std::vector<Value>& values)
{
    return fill(pattern, values);
}
}
