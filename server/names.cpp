/*
 * Tests names by their bytes and characters: checkName turns what isOneLine finds, and its own
 * limits of length, into refusals.
 */
#include "server/names.h"

#include <algorithm>

#include "core/text.h"
#include "server/refusal.h"

namespace server {

bool isOneLine(std::string_view text)
{
    constexpr char32_t firstSign = 0x20, firstBeyondAscii = 0x7F, lastControl = 0x9F;
    constexpr char32_t lineEnd = 0x2028, paragraphEnd = 0x2029;
    return text::soundBytes(text) == text.size()
        && std::ranges::none_of(text::characters(text), [](char32_t sign) {
               return sign < firstSign || (sign >= firstBeyondAscii && sign <= lastControl) || sign == lineEnd
                   || sign == paragraphEnd;
           });
}

void checkName(const std::string& name, std::size_t longest)
{
    constexpr std::size_t bytes = 3; // of a Chinese character
    require(!name.empty(), Refusal::nameIsEmpty);
    // Counts bytes, not signs: where longest is 6 the limit is 18 bytes, which six Chinese
    // characters or 18 ASCII letters fill.
    require(name.size() <= bytes * longest && isOneLine(name), Refusal::badRequest);
}

}
