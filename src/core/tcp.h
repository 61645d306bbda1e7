// Connections to the login and game servers.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace tcp {

struct Received {
    std::string bytes;   // all that had arrived, possibly nothing
    bool closed = false; // only once everything that came before the close has been read
};

class Connection {
public:
    explicit Connection(int descriptor);
    ~Connection();
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    Received read(); // never blocks
    bool isOpen();   // looks without taking data away
    // Blocks until everything is written. What can't be written within the limit leaves the connection
    // closed.
    bool write(std::string_view bytes, double limit = 8);
    void close();

    int descriptor() const noexcept { return socket; } // for waitUntil; -1 once closed

private:
    int socket;
    std::string leftOver; // came before a close that was noticed in writing
};

// Blocks until the server is reached (name or address, IPv4 or IPv6); none when it isn't within the limit.
std::unique_ptr<Connection> connect(std::string_view host, int port, double limit = 12);

// For tests: every connection goes to this port of the loopback instead (0 ends that).
void redirectTo(int port);
// For tests: the next so many connections are not made.
void failNext(int times = 1);

}
