#include "core/names.h"

#include <algorithm>

#include "core/text.h"

namespace {

struct Range {
    char32_t first, last;
};
// Tabs, line ends and blanks, then those of other scripts, and what has no width at all.
constexpr Range blanks[]{{0x09, 0x0D}, {0x20, 0x20}, {0x85, 0x85}, {0xA0, 0xA0}, {0x1680, 0x1680},
    {0x2000, 0x200F}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x2060}, {0x2800, 0x2800},
    {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}};

bool isBlank(char32_t sign)
{
    return std::ranges::any_of(
        blanks, [sign](const Range& range) { return sign >= range.first && sign <= range.last; });
}

}

std::string names::withoutBlanks(std::string_view name)
{
    std::string left;
    for (const char32_t sign : text::characters(name))
        if (!isBlank(sign))
            left += text::utf8(sign);
    return left;
}
