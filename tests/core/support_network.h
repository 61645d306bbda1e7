// A server on the loopback for tests of connections, requests and downloads.
#pragma once

#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>

class LocalServer {
public:
    // Runs on a thread of its own for each connection, which is closed when it returns.
    using Serve = std::function<void(int socket)>;

    explicit LocalServer(Serve serve, bool ipv6 = false);
    ~LocalServer();

    int port() const { return ownPort; }
    std::string url(const std::string& path) const;

private:
    void acceptAll();

    Serve serve;
    int listener;
    int ownPort = 0;
    std::list<std::thread> connections;
    std::thread acceptor;
};

void sendAll(int socket, const std::string& bytes);
std::string receive(int socket, std::size_t size); // less when the other side closes

// Answers requests by their path; what it was asked can be read back.
class WebServer {
public:
    struct Request {
        std::string head;
        std::string body;
    };
    using Answer = std::function<std::string(const std::string& path)>; // a whole response

    explicit WebServer(Answer answer);

    std::string url(const std::string& path) const { return server.url(path); }
    int port() const { return server.port(); }
    std::list<Request> requests();

private:
    void serve(int socket);

    Answer answer;
    std::mutex mutex;
    std::list<Request> received;
    LocalServer server;
};

std::string response(int status, const std::string& body);
