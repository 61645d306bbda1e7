#include "core/tcp.h"

#include <cerrno>
#include <string>
#include <utility>

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include "core/transfer.h"
#include "core/wait.h"

namespace tcp {

namespace {

struct TestSettings {
    int port = 0;
    int failures = 0;
};
TestSettings tests;

// More than the system holds back for a reader: a peer that never stops sending doesn't keep one read busy.
constexpr std::size_t mostAtOnce = 16 << 20; // bytes

bool wouldBlock()
{
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR;
}

std::string addressOf(std::string_view host, int port)
{
    const bool isIpv6 = host.find(':') != std::string_view::npos;
    const std::string name = isIpv6 ? "[" + std::string(host) + "]" : std::string(host);
    return "http://" + name + ":" + std::to_string(port);
}

}

Connection::Connection(int descriptor)
    : socket(descriptor)
{
    fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
    // Requests are small, and the player waits for each.
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

Connection::~Connection()
{
    close();
}

Received Connection::read()
{
    Received received{std::exchange(leftOver, {})};
    char piece[16384];
    while (socket >= 0 && received.bytes.size() < mostAtOnce) {
        const ssize_t count = recv(socket, piece, sizeof piece, 0);
        if (count > 0) {
            received.bytes.append(piece, static_cast<std::size_t>(count));
            continue;
        }
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0 && wouldBlock())
            return received;
        break;
    }
    // The close is told by the next read when this one has something to deliver.
    received.closed = received.bytes.empty();
    return received;
}

bool Connection::isOpen()
{
    if (socket < 0)
        return false;
    char next;
    const ssize_t count = recv(socket, &next, 1, MSG_PEEK);
    return count > 0 || (count < 0 && wouldBlock());
}

bool Connection::write(std::string_view bytes, double limit)
{
    bool failed = socket < 0;
    const auto writeOn = [&] {
        while (!failed && !bytes.empty()) {
            const ssize_t count = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count < 0 && wouldBlock())
                return false;
            failed = count < 0;
            bytes.remove_prefix(failed ? 0 : static_cast<std::size_t>(count));
        }
        return true;
    };
    if (waitUntil(writeOn, limit) && !failed)
        return true;
    // Half a frame can't be taken back, and what follows would be misread.
    leftOver = read().bytes;
    close();
    return false;
}

void Connection::close()
{
    if (socket >= 0)
        ::close(std::exchange(socket, -1));
}

std::unique_ptr<Connection> connect(std::string_view host, int port, double limit)
{
    if (tests.failures > 0) {
        --tests.failures;
        return nullptr;
    }
    transfer::Order order;
    order.url = tests.port != 0 ? addressOf("127.0.0.1", tests.port) : addressOf(host, port);
    order.connectLimit = limit;
    order.connectOnly = true;
    bool finished = false;
    order.done = [&finished](int) { finished = true; };
    const auto attempt = transfer::start(std::move(order));
    if (!waitUntil([&finished] { return finished; }, limit))
        return nullptr;
    const int socket = attempt->takeSocket();
    return socket < 0 ? nullptr : std::make_unique<Connection>(socket);
}

void redirectTo(int port)
{
    tests.port = port;
}

void failNext(int times)
{
    tests.failures = times;
}

}
