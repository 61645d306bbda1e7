/*
 * Runs small servers on the loopback, whose answers are written by the tests themselves. One
 * thread accepts connections and starts a further thread for each, which runs the given function
 * and then closes the socket. The web server builds on this: its function reads one request,
 * stores it under a mutex and sends back what the test's callback returns for the path. Destroying
 * a server waits for its threads, so a callback that blocks has to be released first.
 */
#include "support_network.h"

#include <algorithm>
#include <stdexcept>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

LocalServer::LocalServer(Serve serveOne, bool ipv6)
    : serve(std::move(serveOne))
    , listener(socket(ipv6 ? AF_INET6 : AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in6 place6{};
    place6.sin6_family = AF_INET6;
    place6.sin6_addr = in6addr_loopback;
    sockaddr_in place4{};
    place4.sin_family = AF_INET;
    place4.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* place = ipv6 ? reinterpret_cast<sockaddr*>(&place6) : reinterpret_cast<sockaddr*>(&place4);
    // The port is left at 0 in both addresses, so the system picks a free one and getsockname()
    // reports which.
    socklen_t size = ipv6 ? sizeof place6 : sizeof place4;
    if (bind(listener, place, size) != 0 || listen(listener, 16) != 0
        || getsockname(listener, place, &size) != 0)
        throw std::runtime_error("no local server");
    ownPort = ntohs(ipv6 ? place6.sin6_port : place4.sin_port);
    // Started last, since the new thread uses the listener at once.
    acceptor = std::thread([this] { acceptAll(); });
}

LocalServer::~LocalServer()
{
    shutdown(listener, SHUT_RDWR); // ends accept()
    // Joined before the loop below, because the acceptor may still be adding to the list of
    // connections.
    acceptor.join();
    close(listener);
    for (std::thread& connection : connections)
        connection.join();
}

std::string LocalServer::url(const std::string& path) const
{
    return "http://127.0.0.1:" + std::to_string(ownPort) + path;
}

void LocalServer::acceptAll()
{
    for (int socket; (socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        connections.emplace_back([this, socket] {
            serve(socket);
            close(socket);
        });
    }
}

void sendAll(int socket, const std::string& bytes)
{
    // send() may take just a part, so the rest is offered again. MSG_NOSIGNAL turns a closed peer
    // into an error result instead of a SIGPIPE that ends the program.
    for (std::size_t sent = 0; sent < bytes.size();) {
        const ssize_t count = send(socket, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count <= 0)
            return;
        sent += std::size_t(count);
    }
}

std::string receive(int socket, std::size_t size)
{
    std::string bytes(size, '\0');
    std::size_t filled = 0;
    ssize_t count = 0;
    while (filled < size && (count = recv(socket, bytes.data() + filled, size - filled, 0)) > 0)
        filled += std::size_t(count);
    bytes.resize(filled);
    return bytes;
}

WebServer::WebServer(Answer answerOne)
    : answer(std::move(answerOne))
    , server([this](int socket) { serve(socket); })
{
}

std::list<WebServer::Request> WebServer::requests()
{
    const std::lock_guard lock(mutex);
    return received;
}

void WebServer::serve(int socket)
{
    Request request;
    // Read byte by byte, so that nothing of the body is taken along with the head.
    while (!request.head.ends_with("\r\n\r\n")) {
        const std::string next = receive(socket, 1);
        if (next.empty())
            return;
        request.head += next;
    }
    constexpr std::string_view lengthField = "Content-Length: ";
    // stoul() stops at the line end after the digits. A request without this field keeps an empty
    // body.
    if (const std::size_t field = request.head.find(lengthField); field != std::string::npos)
        request.body = receive(socket, std::stoul(request.head.substr(field + lengthField.size())));
    // In "GET /a HTTP/1.1" the path starts at 4 and the next space is at 6, which gives "/a".
    const std::size_t start = request.head.find(' ') + 1;
    const std::string path = request.head.substr(start, request.head.find(' ', start) - start);
    {
        // Stored before the answer goes out, so a client that has its response also finds its
        // request in requests().
        const std::lock_guard lock(mutex);
        received.push_back(request);
    }
    sendAll(socket, answer(path));
}

std::string response(int status, const std::string& body)
{
    return "HTTP/1.1 " + std::to_string(status)
        + " -\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
