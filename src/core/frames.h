// How messages travel between client and game server: each in one frame that begins with its length.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace frames {

struct Message {
    std::string name; // full name, as "login.LoginReq"
    std::string body; // encoded
};

// To the client: 2 bytes of length, low byte first, then the record. To the server: the same with 4 bytes,
// as match reports may be long. The length counts itself. Bodies that don't fit as they are go deflated.
enum class Direction { toServer, toClient };

// None when the message does not fit into a frame.
std::optional<std::string> write(Direction direction, std::string_view name, std::string_view body);

// Collects what a connection delivers and cuts it into messages.
class Reader {
public:
    explicit Reader(Direction towards)
        : direction(towards)
    {
    }

    void add(std::string_view bytes);
    std::optional<Message> next(); // one whole message, or none yet
    // What came was no message: what follows can't be trusted, so the connection should be closed.
    bool isBroken() const noexcept { return broken; }
    bool hasPart() const noexcept { return taken < buffer.size(); } // after next() found none: of a message
    void clear();

private:
    void giveUp();

    Direction direction;
    std::string buffer;
    std::size_t taken = 0; // of the buffer's bytes
    bool broken = false;
};

}
