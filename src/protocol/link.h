// A connection to one of the game's servers, as a row of messages.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/frames.h"
#include "core/tcp.h"

namespace cNetwork {

class Link {
public:
    // Blocks; none when the server can't be reached in time.
    static std::unique_ptr<Link> open(std::string_view host, int port);
    explicit Link(std::unique_ptr<tcp::Connection> connection);

    bool send(std::string_view frame); // false when the connection is lost: then the server hasn't got it
    // Blocks until the reply to a request or the outcome push has arrived, the connection is lost or time is
    // up.
    struct Arrived {
        std::vector<frames::Message> messages;
        bool withReply = false; // it is the last of them
    };
    Arrived awaitReply(std::string_view request, double limit);
    // The next whole message that has arrived, also after the connection was lost. Never blocks.
    std::optional<frames::Message> next();

    int descriptor() const { return socket->descriptor(); } // -1 once the connection is known to be lost
    void close() { socket->close(); }

private:
    void receive();
    void giveUp(const std::string& why);

    std::unique_ptr<tcp::Connection> socket;
    frames::Reader reader{frames::Direction::toClient};
};

}
