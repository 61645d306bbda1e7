#include "protocol/link.h"

#include <utility>

#include "core/log.h"
#include "core/wait.h"

namespace cNetwork {

namespace {

constexpr std::size_t mostUnread = 10'000;  // messages; no server has that much to tell
constexpr std::size_t mostBytes = 64 << 20; // in them: packed ones unfold to a thousand times their size
constexpr double longestSilence = 15;       // seconds; two requests wait a little longer

}

std::unique_ptr<Link> Link::open(std::string_view host, int port, double limit)
{
    std::unique_ptr<tcp::Connection> connection = tcp::connect(host, port, limit);
    return connection ? std::make_unique<Link>(std::move(connection)) : nullptr;
}

Link::Link(std::unique_ptr<tcp::Connection> connection)
    : socket(std::move(connection))
{
}

bool Link::send(std::string_view frame)
{
    receive(); // what hasn't been read yet would hide that the connection is lost
    // The last request has waited in vain for that message to end: its length is wrong, and it would swallow
    // this one's reply too.
    if (isStuck)
        giveUp("a message never ends");
    if (waited > longestSilence) // something on the way may keep a dead connection open
        giveUp("nothing comes any more");
    isStuck = reader.hasPart();
    return socket->isOpen() && socket->write(frame);
}

Link::Arrived Link::awaitReply(const std::function<bool(const frames::Message&)>& isReply, double limit)
{
    Arrived arrived;
    std::size_t seen = 0;
    const auto isOver = [&] {
        receive();
        while (!arrived.withReply && seen < unread.size())
            arrived.withReply = isReply(unread[seen++]);
        return arrived.withReply || descriptor() < 0;
    };
    if (!waitUntil(isOver, limit, {descriptor()}) && seen == 0)
        waited += limit;
    while (arrived.messages.size() < seen)
        arrived.messages.push_back(takeFirst());
    return arrived;
}

std::optional<frames::Message> Link::next()
{
    if (unread.empty())
        receive();
    return unread.empty() ? std::nullopt : std::optional(takeFirst());
}

std::deque<frames::Message> Link::rest()
{
    receive();
    return std::exchange(unread, {});
}

frames::Message Link::takeFirst()
{
    frames::Message message = std::move(unread.front());
    unread.pop_front();
    return message;
}

void Link::receive()
{
    const tcp::Received received = socket->read();
    if (received.closed)
        return close();
    reader.add(received.bytes);
    std::size_t bytes = 0;
    for (const frames::Message& message : unread)
        bytes += message.body.size();
    const auto isFlooded = [&] { return unread.size() > mostUnread || bytes > mostBytes; };
    for (std::optional<frames::Message> message; !isFlooded() && (message = reader.next());) {
        bytes += message->body.size();
        unread.push_back(std::move(*message));
        isStuck = false;
        waited = 0;
    }
    if (reader.isBroken())
        giveUp("the server sent what is no message");
    if (isFlooded())
        giveUp("the server sends messages without end");
}

// The next request then opens a new connection, and the user needn't hear of it.
void Link::giveUp(std::string_view why)
{
    logging::write("the connection is given up: " + std::string(why));
    reader.clear();
    close();
}

}
