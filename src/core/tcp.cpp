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

// A peer that is out of reach doesn't say so. When its system hasn't confirmed in time what was written, the
// connection counts as lost. That is before a request gives up, so that the next one goes out on a new
// connection. In silence it is asked for a sign of life, which also keeps routers from forgetting the two.
constexpr int confirmWithin = 7; // seconds
constexpr int askAfter = 30;
constexpr int answerWithin = 10;

// More than the system holds back for a reader: a peer that never stops sending doesn't keep one read busy.
constexpr std::size_t mostAtOnce = 16 << 20; // bytes

bool wouldBlock()
{
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR;
}

void setOption(int socket, int level, int option, int value)
{
    setsockopt(socket, level, option, &value, sizeof value);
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
    setOption(socket, IPPROTO_TCP, TCP_NODELAY, 1); // requests are small, and the player waits for each
    setOption(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, confirmWithin * 1000);
    setOption(socket, SOL_SOCKET, SO_KEEPALIVE, 1);
    setOption(socket, IPPROTO_TCP, TCP_KEEPIDLE, askAfter);
    setOption(socket, IPPROTO_TCP, TCP_KEEPINTVL, answerWithin);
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
            received.bytes.append(piece, std::size_t(count));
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
            bytes.remove_prefix(failed ? 0 : std::size_t(count));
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
