/*
 * Turns bytes into text forms and streams and back, using OpenSSL for digests and base64 writing
 * and zlib for streams. Strings serve as plain byte buffers here, so a char is made unsigned
 * before it is shifted or used as an index. Bad base64 or a bad stream gives none, while
 * urlDecode() keeps what it can't decode. A library call that fails for want of memory throws
 * std::bad_alloc.
 */
#include "core/codecs.h"

#include <algorithm>
#include <array>
#include <new>

#include <openssl/evp.h>
#include <zlib.h>

namespace codecs {

namespace {

constexpr std::string_view upperHex = "0123456789ABCDEF";
constexpr std::string_view lowerHex = "0123456789abcdef";
constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

const unsigned char* unsignedBytes(std::string_view bytes)
{
    return reinterpret_cast<const unsigned char*>(bytes.data());
}

void appendHex(std::string& out, unsigned char byte, std::string_view digits)
{
    // The high half comes first: 0xAF takes digits 10 and 15. A signed char would give a wrong
    // index from 0x80 on.
    out += digits[byte >> 4];
    out += digits[byte & 15];
}

int hexDigit(char digit)
{
    const std::size_t lower = lowerHex.find(digit);
    // A capital such as F is missing from the first list and found at 15 in the second. When both
    // fail, npos turns into -1 as an int.
    return int(lower != lowerHex.npos ? lower : upperHex.find(digit)); // -1 when it is none
}

bool isPlainInUrl(char letter)
{
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z')
        || (letter >= '0' && letter <= '9')
        || std::string_view("-._~").find(letter) != std::string_view::npos;
}

}

std::string md5(std::string_view bytes)
{
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, EVP_md5(), nullptr) != 1)
        throw std::bad_alloc(); // nothing else can go wrong with it
    std::string text;
    for (unsigned n = 0; n < size; ++n)
        appendHex(text, digest[n], lowerHex);
    return text;
}

std::string toBase64(std::string_view bytes)
{
    // Piece by piece, for OpenSSL counts in int. Whole groups of three need no padding between them.
    constexpr std::size_t piece = 3u << 20;
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4 + 1);
    for (; !bytes.empty(); bytes.remove_prefix(std::min(piece, bytes.size()))) {
        const std::string_view now = bytes.substr(0, piece);
        const std::size_t written = text.size();
        // Room for this piece, rounded up to whole groups: 4 bytes need 8 letters and the NUL. The
        // NUL is taken off again below, so that the next piece follows directly.
        text.resize(written + (now.size() + 2) / 3 * 4 + 1); // it ends its text with a NUL
        EVP_EncodeBlock(
            reinterpret_cast<unsigned char*>(text.data() + written), unsignedBytes(now), int(now.size()));
        text.pop_back();
    }
    return text;
}

std::optional<std::string> fromBase64(std::string_view text)
{
    static const std::array<int, 256> meanings = [] {
        std::array<int, 256> all;
        all.fill(-1);
        for (std::size_t n = 0; n < base64Digits.size(); ++n)
            all[static_cast<unsigned char>(base64Digits[n])] = int(n);
        return all;
    }();
    if (text.size() % 4 != 0)
        return {};
    // Two at most. A third "=" stays in the text and is refused by the table, as is one in the
    // middle.
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding)
        text.remove_suffix(1);
    std::string bytes;
    bytes.reserve(text.size() * 3 / 4);
    unsigned bits = 0;
    int waiting = 0; // bits that don't fill a byte yet
    for (const char letter : text) {
        const int meaning = meanings[static_cast<unsigned char>(letter)];
        if (meaning < 0)
            return {};
        // At most 12 of these bits are still needed, so cutting off the older ones loses nothing
        // and keeps the shift from overflowing. For "TWE=", T and W make 1238 with 12 bits
        // waiting; shifted right by 4 that is 77, the letter M, and 4 bits wait for the next
        // round.
        bits = (bits << 6 | static_cast<unsigned>(meaning)) & 0xffff;
        waiting += 6;
        if (waiting >= 8) {
            waiting -= 8;
            bytes += char(bits >> waiting & 0xff);
        }
    }
    // The bits left over must be zero, as an encoder writes them. "TWE=" passes, while "TWF="
    // would give the same two bytes and is refused, so that each content has one spelling.
    const bool restIsEmpty = (bits & ((1u << waiting) - 1)) == 0;
    return restIsEmpty ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string urlEncode(std::string_view text)
{
    std::string encoded;
    for (const char letter : text) {
        if (isPlainInUrl(letter)) {
            encoded += letter;
        } else {
            encoded += '%';
            appendHex(encoded, static_cast<unsigned char>(letter), upperHex);
        }
    }
    return encoded;
}

std::string urlDecode(std::string_view text)
{
    std::string decoded;
    for (std::size_t n = 0; n < text.size(); ++n) {
        // Both digits have to be there, so "100%" and "%zz" stay as they are. A "+" is no escape
        // either and doesn't become a space.
        const bool escape = text[n] == '%' && n + 2 < text.size() && hexDigit(text[n + 1]) >= 0
            && hexDigit(text[n + 2]) >= 0;
        decoded += escape ? char(hexDigit(text[n + 1]) * 16 + hexDigit(text[n + 2])) : text[n];
        // Steps over the digits, so that nothing is decoded twice: "%2541" becomes "%41" and not
        // "A".
        n += escape ? 2 : 0;
    }
    return decoded;
}

std::string deflate(std::string_view bytes)
{
    // The most that the stream can take, so compress() can't run out of room; it then sets the
    // size to what it has used.
    uLongf size = compressBound(bytes.size());
    std::string stream(size, '\0');
    if (compress(reinterpret_cast<Bytef*>(stream.data()), &size, unsignedBytes(bytes), bytes.size()) != Z_OK)
        throw std::bad_alloc();
    stream.resize(size);
    return stream;
}

std::optional<std::string> inflate(std::string_view stream, std::size_t limit)
{
    constexpr std::size_t smallest = 4096;
    // A first guess, doubled below when it fills up: a stream of 100 bytes starts with 4096, one
    // of 10000 with 40000, and neither goes beyond the limit.
    std::string bytes(std::min(limit, std::max(smallest, stream.size() * 4)), '\0');
    z_stream state{};
    if (inflateInit(&state) != Z_OK)
        throw std::bad_alloc();
    std::size_t read = 0;
    std::size_t written = 0;
    int result = Z_OK;
    // Z_OK means that there is more to do. A stream that is cut off ends the loop with
    // Z_BUF_ERROR, once zlib can neither read nor write any further.
    while (result == Z_OK) {
        constexpr std::size_t most = 1u << 30; // zlib counts in unsigned int
        if (written == bytes.size()) {
            // Leaves the result at Z_OK, which the check after the loop takes for a failure.
            if (written == limit)
                break;
            bytes.resize(std::min(limit, written * 2));
        }
        state.next_in = const_cast<Bytef*>(unsignedBytes(stream.substr(read)));
        state.avail_in = static_cast<uInt>(std::min(most, stream.size() - read));
        // Worked out anew in each round, because resize() may have moved the buffer.
        state.next_out = reinterpret_cast<Bytef*>(bytes.data() + written);
        state.avail_out = static_cast<uInt>(std::min(most, bytes.size() - written));
        // The colons pick zlib's function; without them the name would mean the one we are in.
        result = ::inflate(&state, Z_NO_FLUSH);
        read = std::size_t(state.next_in - unsignedBytes(stream));
        written = std::size_t(reinterpret_cast<char*>(state.next_out) - bytes.data());
    }
    inflateEnd(&state);
    if (result != Z_STREAM_END || read != stream.size())
        return {};
    bytes.resize(written);
    return bytes;
}

}
