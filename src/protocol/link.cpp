#include "protocol/link.h"

#include <string>

#include "core/log.h"
#include "core/wait.h"

namespace cNetwork {

namespace {

constexpr std::size_t mostBesideReply = 10'000; // messages; no server has that much to tell

// The names of all requests end in "Req".
std::string replyTo(std::string_view request)
{
    return std::string(request.substr(0, request.rfind("Req"))) + "Res";
}

}

std::unique_ptr<Link> Link::open(std::string_view host, int port)
{
    std::unique_ptr<tcp::Connection> connection = tcp::connect(host, port);
    return connection ? std::make_unique<Link>(std::move(connection)) : nullptr;
}

Link::Link(std::unique_ptr<tcp::Connection> connection)
    : socket(std::move(connection))
{
}

bool Link::send(std::string_view frame)
{
    receive(); // what hasn't been read yet would hide that the connection is lost
    return socket->isOpen() && socket->write(frame);
}

Link::Arrived Link::awaitReply(std::string_view request, double limit)
{
    const std::string reply = replyTo(request);
    Arrived arrived;
    const auto isOver = [&] {
        while (!arrived.withReply) {
            std::optional<frames::Message> message = next();
            if (!message)
                return descriptor() < 0;
            arrived.withReply = message->name == reply || message->name == "result.ResultInfoPush";
            arrived.messages.push_back(std::move(*message));
            if (arrived.messages.size() > mostBesideReply)
                giveUp("the server sends messages without end");
        }
        return true;
    };
    waitUntil(isOver, limit, {descriptor()});
    return arrived;
}

std::optional<frames::Message> Link::next()
{
    if (std::optional<frames::Message> message = reader.next())
        return message;
    receive();
    std::optional<frames::Message> message = reader.next();
    if (reader.isBroken())
        giveUp("the server sent what is no message");
    return message;
}

void Link::giveUp(const std::string& why)
{
    errors::report(why);
    reader.clear();
    close();
}

void Link::receive()
{
    const tcp::Received received = socket->read();
    reader.add(received.bytes);
    if (received.closed)
        close();
}

}
