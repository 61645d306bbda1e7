#include "server/game_server.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <deque>
#include <list>
#include <mutex>
#include <random>
#include <set>
#include <stdexcept>
#include <thread>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "core/files.h"
#include "core/frames.h"
#include "core/json.h"
#include "core/messages.h"
#include "server/replies.h"

namespace {

constexpr int failure = 1; // code of an answer that this server can't give
constexpr int unknownToken = 2;
constexpr std::chrono::milliseconds pauseInSplit{2};

int listenAt(int port)
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0
        || listen(listener, 16) != 0) {
        close(listener);
        throw std::runtime_error("the game server can't listen at port " + std::to_string(port));
    }
    return listener;
}

int portOf(int listener)
{
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

void learnMessages(messages::Catalogue& catalogue, const std::string& package)
{
    const std::string list = package + "/proto_list.txt";
    const std::optional<std::string> text = files::readExact(list);
    if (!text)
        throw std::runtime_error(list + " is missing");
    const json::Parsed names = json::parse(*text);
    if (!names.value)
        throw std::runtime_error(list + ": " + names.error);
    for (const Value& name : *names.value) {
        const auto file = files::readExact(package + "/" + name.text());
        if (!file || !catalogue.registerFile(*file))
            throw std::runtime_error(package + "/" + name.text() + " describes no messages");
    }
}

}

class GameServer::Worker {
public:
    explicit Worker(const Settings& settings);
    ~Worker();

    std::vector<Request> takeRequests();
    void push(const std::string& message, const Value& fields);
    void disconnect();
    std::string frame(const std::string& message, const Value& fields);

    int port = 0;
    std::mutex mutex; // over all that follows, and over all calls
    Replies replies;
    std::deque<Mishap> mishaps;

private:
    using Clock = std::chrono::steady_clock;
    struct Piece {
        std::string bytes;
        Clock::time_point due;
        bool last = false; // the connection is closed after it
    };
    struct Client {
        int socket;
        frames::Reader reader{frames::Direction::toServer};
        std::deque<Piece> pieces{};
        bool loggedIn = false;
        bool gone = false;
    };

    void serve();
    void waitForWork(std::unique_lock<std::mutex>& lock);
    void acceptClient();
    void readFrom(Client& client);
    void writeTo(Client& client);
    void answer(Client& client, const frames::Message& request);
    std::string answerTo(Client& client, const std::string& name, const Value& request);
    std::string reply(const std::string& name, const Value& request);
    std::string outcome(const std::string& request, int code);
    Value moment(std::string_view name);
    void wake();

    messages::Catalogue catalogue;
    std::list<Client> clients;
    std::vector<frames::Message> received;
    std::set<std::string> tokens; // of those who have logged in
    std::mt19937 random{std::random_device{}()};
    int listener = -1, wakeUp = -1;
    bool stopping = false;
    std::thread thread; // the last to start
};

GameServer::Worker::Worker(const Settings& settings)
    : replies(settings.replies)
{
    learnMessages(catalogue, settings.package);
    listener = listenAt(settings.port);
    port = portOf(listener);
    wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    thread = std::thread([this] { serve(); });
}

GameServer::Worker::~Worker()
{
    {
        const std::lock_guard lock(mutex);
        stopping = true;
    }
    wake();
    thread.join();
    for (const Client& client : clients)
        close(client.socket);
    close(listener);
    close(wakeUp);
}

std::vector<GameServer::Request> GameServer::Worker::takeRequests()
{
    std::vector<Request> result;
    for (const frames::Message& message : std::exchange(received, {}))
        result.push_back({message.name, catalogue.decode(message.name, message.body).value_or(Value())});
    return result;
}

void GameServer::Worker::push(const std::string& message, const Value& fields)
{
    for (Client& client : clients) {
        if (client.loggedIn)
            client.pieces.push_back({frame(message, fields), Clock::now()});
        writeTo(client);
    }
    wake();
}

void GameServer::Worker::disconnect()
{
    for (Client& client : clients)
        shutdown(client.socket, SHUT_RDWR);
    wake();
}

void GameServer::Worker::wake()
{
    eventfd_write(wakeUp, 1);
}

void GameServer::Worker::serve()
{
    std::unique_lock lock(mutex);
    while (!stopping) {
        waitForWork(lock);
        for (Client& client : clients) {
            readFrom(client);
            writeTo(client);
        }
        std::erase_if(clients, [](const Client& client) {
            if (client.gone)
                close(client.socket);
            return client.gone;
        });
        acceptClient();
    }
}

// Others may call in meanwhile.
void GameServer::Worker::waitForWork(std::unique_lock<std::mutex>& lock)
{
    std::vector<pollfd> watched{{listener, POLLIN, 0}, {wakeUp, POLLIN, 0}};
    int pause = -1; // for ever
    for (const Client& client : clients) {
        watched.push_back({client.socket, POLLIN, 0});
        if (client.pieces.empty())
            continue;
        const auto left
            = std::chrono::ceil<std::chrono::milliseconds>(client.pieces.front().due - Clock::now()).count();
        if (left <= 0)
            watched.back().events |= POLLOUT;
        else if (pause < 0 || left < pause)
            pause = static_cast<int>(left);
    }
    lock.unlock();
    poll(watched.data(), watched.size(), pause);
    lock.lock();
    eventfd_t calls;
    eventfd_read(wakeUp, &calls);
}

void GameServer::Worker::acceptClient()
{
    const int socket = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0)
        return;
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    clients.push_back({.socket = socket});
}

void GameServer::Worker::readFrom(Client& client)
{
    char piece[16384];
    ssize_t count;
    while ((count = recv(client.socket, piece, sizeof piece, 0)) > 0)
        client.reader.add({piece, static_cast<std::size_t>(count)});
    client.gone = count == 0 || (errno != EAGAIN && errno != EINTR);
    while (const std::optional<frames::Message> request = client.reader.next())
        answer(client, *request);
    client.gone = client.gone || client.reader.isBroken();
}

void GameServer::Worker::writeTo(Client& client)
{
    while (!client.gone && !client.pieces.empty() && client.pieces.front().due <= Clock::now()) {
        Piece& piece = client.pieces.front();
        const ssize_t count = send(client.socket, piece.bytes.data(), piece.bytes.size(), MSG_NOSIGNAL);
        if (count < 0) {
            client.gone = errno != EAGAIN && errno != EINTR;
            return;
        }
        piece.bytes.erase(0, static_cast<std::size_t>(count));
        if (!piece.bytes.empty())
            return;
        client.gone = piece.last;
        client.pieces.pop_front();
    }
}

void GameServer::Worker::answer(Client& client, const frames::Message& request)
{
    received.push_back(request);
    Mishap mishap;
    if (!mishaps.empty()) {
        mishap = std::move(mishaps.front());
        mishaps.pop_front();
    }
    if (mishap.silent)
        return;
    const Value fields = catalogue.decode(request.name, request.body).value_or(Value());
    std::string bytes
        = mishap.fail != 0 ? outcome(request.name, mishap.fail) : answerTo(client, request.name, fields);
    bytes = mishap.before + bytes + mishap.after;
    if (mishap.cut)
        bytes.resize(bytes.size() / 2);

    Clock::time_point due = Clock::now()
        + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(mishap.delay));
    if (mishap.split) {
        for (const char byte : bytes)
            client.pieces.push_back({std::string(1, byte), due += pauseInSplit});
    } else
        client.pieces.push_back({std::move(bytes), due});
    client.pieces.back().last = mishap.cut;
}

std::string GameServer::Worker::answerTo(Client& client, const std::string& name, const Value& request)
{
    if (name == "login.LoginGameReq" || name == "login.ReLoginGameReq") {
        client.loggedIn = tokens.contains(request["game_token"].text());
        if (!client.loggedIn)
            return outcome(name, unknownToken);
    }
    return reply(name, request);
}

// Some requests have no reply of their own, only an outcome.
std::string GameServer::Worker::reply(const std::string& name, const Value& request)
{
    const std::string message = name.substr(0, name.rfind("Req")) + "Res";
    if (!catalogue.isKnown(message))
        return outcome(name, 0);
    const Value fields
        = replies.fields(message, request, [this](std::string_view wanted) { return moment(wanted); });
    const std::string bytes = frame(message, fields ? fields : Value::record());
    return bytes.empty() ? outcome(name, failure) : bytes;
}

std::string GameServer::Worker::outcome(const std::string& request, int code)
{
    return frame("result.ResultInfoPush", {{"message_req_name", request}, {"result_id", code}});
}

std::string GameServer::Worker::frame(const std::string& message, const Value& fields)
{
    try {
        if (const auto bytes
            = frames::write(frames::Direction::toClient, message, catalogue.encode(message, fields)))
            return *bytes;
        throw std::runtime_error("is too long");
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "game server: %s: %s\n", message.c_str(), error.what());
        return "";
    }
}

Value GameServer::Worker::moment(std::string_view name)
{
    if (name == "now")
        return std::chrono::duration_cast<std::chrono::seconds>(
            std::chrono::system_clock::now().time_since_epoch())
            .count();
    if (name == "seed")
        return random() % 1'000'000;
    if (name == "port")
        return port;
    if (name == "token")
        return *tokens.insert("token-" + std::to_string(random())).first;
    return {};
}

GameServer::GameServer(const Settings& settings)
    : worker(std::make_unique<Worker>(settings))
{
}

GameServer::~GameServer() = default;

int GameServer::port() const
{
    return worker->port;
}

std::vector<GameServer::Request> GameServer::requests()
{
    const std::lock_guard lock(worker->mutex);
    return worker->takeRequests();
}

void GameServer::setReply(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(worker->mutex);
    worker->replies.set(message, fields);
}

void GameServer::push(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(worker->mutex);
    worker->push(message, fields);
}

void GameServer::disconnect()
{
    const std::lock_guard lock(worker->mutex);
    worker->disconnect();
}

void GameServer::next(const Mishap& mishap)
{
    const std::lock_guard lock(worker->mutex);
    worker->mishaps.push_back(mishap);
}

std::string GameServer::frame(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(worker->mutex);
    return worker->frame(message, fields);
}
