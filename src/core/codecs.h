// Digests, base64, URL escapes and zlib streams.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace codecs {

std::string md5(std::string_view bytes); // lower-case hexadecimal

std::string toBase64(std::string_view bytes);                 // standard alphabet, padded, no line breaks
std::optional<std::string> fromBase64(std::string_view text); // none unless toBase64 could have written it

// All but letters, digits and - . _ ~ becomes %XX.
std::string urlEncode(std::string_view text);
std::string urlDecode(std::string_view text); // what is no escape stays as it is

std::string deflate(std::string_view bytes); // a zlib stream
// None for a stream that is damaged, cut off, followed by something else or longer than the limit.
std::optional<std::string> inflate(std::string_view stream, std::size_t limit = 256u << 20);

}
