#include "core/frames.h"

#include <cstdint>
#include <utility>

namespace frames {

namespace {

constexpr std::uint64_t largestRequest = 16 << 20; // bytes
constexpr std::size_t longestName = 254;           // its length plus one stands in one byte

std::size_t lengthBytes(Direction direction)
{
    return direction == Direction::toServer ? 4 : 2;
}

std::uint64_t largestFrame(Direction direction)
{
    return direction == Direction::toServer ? largestRequest : 0xffff;
}

// A record: the name's length plus one, the name, a byte that nobody reads, the body.
std::optional<Message> readRecord(std::string_view record)
{
    if (record.empty())
        return std::nullopt;
    const std::size_t bodyMark = static_cast<unsigned char>(record[0]);
    if (bodyMark < 2 || bodyMark >= record.size())
        return std::nullopt;
    return Message{std::string(record.substr(1, bodyMark - 1)), std::string(record.substr(bodyMark + 1))};
}

}

std::optional<std::string> write(Direction direction, std::string_view name, std::string_view body)
{
    const std::size_t length = lengthBytes(direction) + 1 + name.size() + 1 + body.size();
    if (name.empty() || name.size() > longestName || length > largestFrame(direction))
        return std::nullopt;
    std::string frame;
    frame.reserve(length);
    for (std::size_t n = 0; n < lengthBytes(direction); ++n)
        frame += static_cast<char>(length >> (8 * n));
    frame += static_cast<char>(name.size() + 1);
    frame += name;
    frame += '\0';
    frame += body;
    return frame;
}

void Reader::add(std::string_view bytes)
{
    if (broken)
        return;
    buffer.erase(0, std::exchange(taken, 0));
    buffer += bytes;
}

std::optional<Message> Reader::next()
{
    const std::optional<std::string_view> record = nextRecord();
    if (!record)
        return std::nullopt;
    std::optional<Message> message = readRecord(*record);
    if (!message)
        giveUp();
    return message;
}

std::optional<std::string_view> Reader::nextRecord()
{
    const std::size_t head = lengthBytes(direction);
    const std::string_view rest = std::string_view(buffer).substr(taken);
    if (rest.size() < head)
        return std::nullopt;
    std::uint64_t length = 0;
    for (std::size_t n = 0; n < head; ++n)
        length |= static_cast<std::uint64_t>(static_cast<unsigned char>(rest[n])) << (8 * n);
    if (length < head || length > largestFrame(direction)) {
        giveUp();
        return std::nullopt;
    }
    if (length > rest.size())
        return std::nullopt;
    taken += length;
    return rest.substr(head, length - head);
}

void Reader::giveUp()
{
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
