/*
 * Packs named messages into frames that begin with their length, and cuts them out of a byte
 * stream again. write() sends the body plain where it fits and otherwise tries it deflated. On the
 * other side add() collects pieces as they arrive, and next() gives out one message per call until
 * no whole one is left. Bytes that can't be a frame break the reader, which then ignores input
 * until clear().
 */
#include "core/frames.h"

#include <cstdint>
#include <utility>

#include "core/codecs.h"

namespace frames {

namespace {

constexpr std::uint64_t largestRequest = 16 << 20; // bytes
constexpr std::size_t largestDeflated = 1 << 20;   // bytes of a body before that
constexpr std::size_t longestName = 254;           // its length plus one stands in one byte
constexpr std::string_view nameCharacters
    = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_.";

std::size_t lengthBytes(Direction direction)
{
    return direction == Direction::toServer ? 4 : 2;
}

std::uint64_t largestFrame(Direction direction)
{
    // 0xffff is the most that two length bytes can hold.
    return direction == Direction::toServer ? largestRequest : 0xffff;
}

std::uint64_t readLength(std::string_view bytes)
{
    std::uint64_t length = 0;
    // Lowest byte first: the bytes 5 and 1 give 5 + 256 = 261.
    for (std::size_t n = 0; n < bytes.size(); ++n)
        length |= std::uint64_t(static_cast<unsigned char>(bytes[n])) << (8 * n);
    return length;
}

// What stands before the body.
constexpr char plain = 0, deflated = 1;

// A record: the name's length plus one, the name, a byte that says how the body stands here, the body.
std::size_t bodyMark(std::string_view record)
{
    // Also the place of the form byte: for "ab" the record is 3, a, b, form, body, and record[3]
    // is the form. The record mustn't be empty.
    return static_cast<unsigned char>(record[0]);
}

// Looks at as much of a record as has arrived: what is none mustn't swallow the messages behind it first.
bool canBeRecord(std::string_view arrived, std::size_t length)
{
    if (arrived.empty())
        return true;
    const std::size_t mark = bodyMark(arrived);
    // Below 2 the name would be empty; at the length or beyond there would be no room for the form
    // byte. If the name has arrived only in part, substr() stops at what is there.
    return mark >= 2 && mark < length
        && arrived.substr(1, mark - 1).find_first_not_of(nameCharacters) == std::string_view::npos;
}

// None when the body is damaged.
std::optional<Message> readRecord(std::string_view record)
{
    const std::size_t mark = bodyMark(record);
    const std::string_view name = record.substr(1, mark - 1), body = record.substr(mark + 1);
    if (record[mark] != deflated)
        return Message{std::string(name), std::string(body)};
    // The same limit as write() sets for bodies that it deflates.
    std::optional<std::string> whole = codecs::inflate(body, largestDeflated);
    return whole ? std::optional(Message{std::string(name), std::move(*whole)}) : std::nullopt;
}

std::optional<std::string> writeRecord(
    Direction direction, std::string_view name, char form, std::string_view body)
{
    // The length counts its own bytes too. With two of them, "ab" and a body of ten bytes make 2 +
    // 1 + 2 + 1 + 10 = 16.
    const std::size_t length = lengthBytes(direction) + 1 + name.size() + 1 + body.size();
    if (length > largestFrame(direction))
        return std::nullopt;
    std::string frame;
    frame.reserve(length);
    for (std::size_t n = 0; n < lengthBytes(direction); ++n)
        frame += char(length >> (8 * n));
    frame += char(name.size() + 1);
    frame += name;
    frame += form;
    frame += body;
    return frame;
}

}

std::optional<std::string> write(Direction direction, std::string_view name, std::string_view body)
{
    if (name.empty() || name.size() > longestName)
        return std::nullopt;
    auto frame = writeRecord(direction, name, plain, body);
    // To the server a body is never deflated: one too long for a plain frame of 16 MiB is also
    // beyond this limit of 1 MiB.
    if (frame || body.size() > largestDeflated)
        return frame;
    return writeRecord(direction, name, deflated, codecs::deflate(body));
}

void Reader::add(std::string_view bytes)
{
    if (broken)
        return;
    // Bytes already given out are dropped here, once per piece, so that next() needn't shift the
    // buffer for each message.
    buffer.erase(0, std::exchange(taken, 0));
    buffer += bytes;
}

std::optional<Message> Reader::next()
{
    const std::size_t head = lengthBytes(direction);
    const std::string_view rest = std::string_view(buffer).substr(taken);
    if (rest.size() < head)
        return std::nullopt;
    const std::uint64_t length = readLength(rest.substr(0, head));
    // A length must exceed its own bytes, so the record has at least the one that bodyMark()
    // reads.
    if (length <= head || length > largestFrame(direction)
        || !canBeRecord(rest.substr(head, length - head), length - head)) {
        giveUp();
        return std::nullopt;
    }
    // The bytes stay where they are, and a later call reads the length again.
    if (length > rest.size())
        return std::nullopt;
    std::optional<Message> message = readRecord(rest.substr(head, length - head));
    // The message holds copies, so clearing the buffer later doesn't touch it.
    message ? void(taken += length) : giveUp();
    return message;
}

void Reader::giveUp()
{
    // Comes first, as it also resets the flag that is set next.
    clear();
    broken = true;
}

void Reader::clear()
{
    buffer.clear();
    taken = 0;
    broken = false;
}

}
