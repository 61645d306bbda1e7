// A connection to one of the game's servers, from which whole messages are read.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/frames.h"
#include "core/tcp.h"

namespace cNetwork {

class Link {
public:
    // Blocks while it connects. None when the server can't be reached in time.
    static std::unique_ptr<Link> open(std::string_view host, int port, double limit);
    explicit Link(std::unique_ptr<tcp::Connection> connection);

    // False when the connection is lost. The server hasn't received the frame then.
    bool send(std::string_view frame);
    // Blocks until the reply that is waited for has arrived, the connection is lost or time is up.
    struct Arrived {
        std::deque<frames::Message> messages;
        bool withReply = false; // the reply has come; it is the last message
    };
    Arrived awaitReply(const std::function<bool(const frames::Message&)>& isReply, double limit);

    // What else has arrived whole, also after the connection was lost. These never block.
    std::optional<frames::Message> next();
    std::deque<frames::Message> rest();

    int descriptor() const { return socket->descriptor(); } // -1 once the connection is known to be lost
    void close() { socket->close(); }

private:
    void receive();
    frames::Message takeFirst();
    void giveUp(std::string_view why);

    std::unique_ptr<tcp::Connection> socket;
    frames::Reader reader{frames::Direction::toClient};
    std::deque<frames::Message> unread;
    bool isStuck = false; // since the last request went out, behind a part of a message
    double waited = 0;    // for replies, in seconds, since anything has come
};

}
