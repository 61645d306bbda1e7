/*
 * Speaks the game's framed messages over TCP on the local machine. One thread for each server
 * accepts clients, cuts requests out of the bytes and queues the answers as pieces, which go out
 * once they are due. A request runs through readFrom, answer, answerTo and reply; its bytes leave
 * through writeTo. Callers on other threads use the same Worker and world under the lock `turn`,
 * which the thread gives up while it sleeps in poll, and they wake it through an eventfd when they
 * have changed what it waits for.
 */
#include "server/game_server.h"

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <deque>
#include <list>
#include <mutex>
#include <optional>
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
#include "server/accounts.h"
#include "server/calendar.h"
#include "server/handlers.h"
#include "server/patterns.h"
#include "server/tables.h"

using server::Refusal;

namespace {

// The servers of a process take turns, since they share the design tables.
std::recursive_mutex turn;

constexpr std::chrono::milliseconds pauseInSplit{2};
constexpr int longestPause = 1000;             // milliseconds, after which the server looks at its clock
constexpr std::size_t mostReceived = 4u << 20; // bytes of requests that are kept for whoever asks for them

int listenAt(int port)
{
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int on = 1;
    // Lets a restarted server have its port again while old connections are still in TIME_WAIT.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(port));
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
    // Asked of the socket, since with port 0 in the settings the system chooses one.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

// The login server names the game server, which is this one too.
Value usualLogin()
{
    // The words with $ are filled in by moment() for each reply: the port is known after listening
    // has begun, and a token is made for the account that logs in.
    return {{"result", 0}, {"game_ip", "127.0.0.1"}, {"game_port", "$port"}, {"game_token", "$token"}};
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
        // One file that can't be read or registered stops the server at its start, rather than at
        // the first message that needs it.
        if (!file || !catalogue.registerFile(*file))
            throw std::runtime_error(package + "/" + name.text() + " describes no messages");
    }
}

}

// Owns the sockets, the world and the thread. Its methods take no lock of their own, except for
// the constructor, the destructor and serve: whoever calls the others holds `turn`.
class GameServer::Worker {
public:
    explicit Worker(const Settings& settings);
    ~Worker();

    std::vector<Request> takeRequests();
    void push(const std::string& message, const Value& fields);
    void disconnect();
    std::string frame(const std::string& message, const Value& fields);

    void sendPushes(); // those of the world

    int port = 0;
    std::unique_ptr<server::World> world;
    Value wanted{{"login.LoginRes", usualLogin()}}; // replies by message that go before those of the handlers
    std::deque<Mishap> mishaps;

private:
    using Clock = std::chrono::steady_clock;
    // Pieces leave in the order of the queue. One that is due waits for an earlier one that isn't,
    // so a delayed answer also holds back the news behind it.
    struct Piece {
        std::string bytes;
        Clock::time_point due;
        bool last = false; // the connection is closed after it
    };
    // The socket isn't closed with the Client. `gone` is a mark, upon which serve closes the
    // socket and removes the entry; ~Worker closes those that remain.
    struct Client {
        int socket;
        frames::Reader reader{frames::Direction::toServer};
        std::deque<Piece> pieces{};
        std::optional<std::string> account{}; // of the user who has logged in
        bool gone = false;
    };

    void serve();
    void waitForWork(std::unique_lock<std::recursive_mutex>& lock);
    void acceptClient();
    void readFrom(Client& client);
    void writeTo(Client& client);
    void letTimePass();
    void remember(const frames::Message& request);
    void answer(Client& client, const frames::Message& request);
    std::string answerTo(Client& client, const std::string& name, const Value& request);
    void logIn(Client& client, const Value& token, bool isReturn);
    void tellOffline(Client& client);
    std::string reply(const std::string& account, const std::string& name, const Value& request);
    std::string outcome(const std::string& request, Refusal code);
    Value moment(std::string_view name, const std::string& account);
    void wake();

    messages::Catalogue catalogue;
    std::list<Client> clients;
    std::deque<frames::Message> received;
    std::size_t receivedBytes = 0;
    std::int64_t happenedAt = 0; // when time has last brought something about, in the world's seconds
    int listener = -1, wakeUp = -1;
    bool stopping = false;
    std::thread thread; // the last to start
};

GameServer::Worker::Worker(const Settings& settings)
{
    const std::lock_guard lock(turn);
    server::usePackage(settings.package, settings.season);
    world = std::make_unique<server::World>(settings.folder + "/start", settings.season, settings.worldFile);
    server::letHappen(*world); // while it stood still a season may have ended, with prizes
    world->attempt([this] {
        server::beginNextSeason(*world);
        return Value();
    });
    learnMessages(catalogue, settings.package);
    listener = listenAt(settings.port);
    port = portOf(listener);
    wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    // The new thread waits at `turn` until the constructor has ended, so it finds everything in
    // place.
    thread = std::thread([this] { serve(); });
}

GameServer::Worker::~Worker()
{
    {
        const std::lock_guard lock(turn);
        stopping = true;
    }
    // The thread may be asleep without a time limit, so it has to be woken to see `stopping`. The
    // lock is free again by now: the thread needs it to come back from poll, and join would
    // otherwise wait for ever.
    wake();
    thread.join();
    for (const Client& client : clients)
        close(client.socket);
    close(listener);
    close(wakeUp);
    const std::lock_guard lock(turn); // it shares values with the tables
    world.reset();
}

std::vector<GameServer::Request> GameServer::Worker::takeRequests()
{
    std::vector<Request> result;
    // Goes back to 0 together with the emptied queue. remember relies on the sum matching the
    // bodies that are kept, or it would drop messages from an empty queue.
    receivedBytes = 0;
    // Decoded here and not on arrival. A body that can't be decoded is listed with its name and an
    // empty value.
    for (const frames::Message& message : std::exchange(received, {}))
        result.push_back({message.name, catalogue.decode(message.name, message.body).value_or(Value())});
    return result;
}

void GameServer::Worker::push(const std::string& message, const Value& fields)
{
    for (Client& client : clients) {
        if (client.account)
            client.pieces.push_back({frame(message, fields), Clock::now()});
        writeTo(client);
    }
    // The thread may be in poll with a list from before these pieces. Once woken it watches for
    // room in a socket that didn't take them all, and removes clients that are gone.
    wake();
}

// Once a second is enough: it concerns every user, and takes longer than most requests.
void GameServer::Worker::letTimePass()
{
    const std::int64_t now = world->clock.now();
    // The new second is stored before the comparison, and any difference counts, so this also
    // works when the clock has been set back.
    if (std::exchange(happenedAt, now) != now)
        server::letHappen(*world);
}

void GameServer::Worker::sendPushes()
{
    if (world->pushes.empty())
        return;
    // The world's list is emptied first. A push for an account that isn't connected is dropped,
    // not kept for later.
    for (const server::World::Push& push : std::exchange(world->pushes, {}))
        for (Client& client : clients)
            if (client.account == push.account)
                client.pieces.push_back({frame(push.message, push.fields), Clock::now()});
    std::ranges::for_each(clients, [this](Client& client) { writeTo(client); });
    wake();
}

void GameServer::Worker::disconnect()
{
    // The descriptors stay open: the thread reads the end of the connection and closes them
    // itself. Closed here, a number could be given to another socket while poll still watches it.
    for (Client& client : clients)
        shutdown(client.socket, SHUT_RDWR);
    wake();
}

void GameServer::Worker::wake()
{
    // The eventfd counts, so a call that comes before the thread has reached poll isn't lost, and
    // several calls wake it once.
    eventfd_write(wakeUp, 1);
}

void GameServer::Worker::serve()
{
    std::unique_lock lock(turn);
    while (!stopping) {
        waitForWork(lock);
        // While a test holds the clock, nothing happens beside its own steps.
        if (!world->clock.isHeld()) {
            letTimePass();
            sendPushes();
        }
        // Every client is tried, whatever poll has reported. The sockets don't block, so an idle
        // one costs a single recv.
        for (Client& client : clients) {
            readFrom(client);
            writeTo(client);
        }
        std::erase_if(clients, [](const Client& client) {
            if (client.gone)
                close(client.socket);
            return client.gone;
        });
        // One client a round is enough: while others wait, the listener stays readable and the
        // next poll returns at once.
        acceptClient();
    }
}

// Others may call in meanwhile.
void GameServer::Worker::waitForWork(std::unique_lock<std::recursive_mutex>& lock)
{
    std::vector<pollfd> watched{{listener, POLLIN, 0}, {wakeUp, POLLIN, 0}};
    int pause = clients.empty() ? -1 : longestPause; // -1: for ever
    for (const Client& client : clients) {
        watched.push_back({client.socket, POLLIN, 0});
        if (client.pieces.empty())
            continue;
        // Rounded up: 0.4 ms becomes 1. Rounded down to 0 the piece would count as due here but
        // not in writeTo, and the loop would spin until its time.
        const auto left
            = std::chrono::ceil<std::chrono::milliseconds>(client.pieces.front().due - Clock::now()).count();
        // Room for writing is watched for due pieces alone. A socket is nearly always writable, so
        // poll would otherwise return at once during a delay.
        if (left <= 0)
            watched.back().events |= POLLOUT;
        else if (pause < 0 || left < pause)
            pause = int(left);
    }
    lock.unlock();
    poll(watched.data(), watched.size(), pause);
    lock.lock();
    eventfd_t calls;
    // Sets the counter back to 0, or the next poll would return at once. It doesn't block when
    // nobody has called.
    eventfd_read(wakeUp, &calls);
}

void GameServer::Worker::acceptClient()
{
    const int socket = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0)
        return;
    const int on = 1;
    // Without this the system may hold small frames back to join them, and the single bytes of a
    // split answer would arrive together.
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    clients.push_back({.socket = socket});
}

void GameServer::Worker::readFrom(Client& client)
{
    char piece[16384];
    ssize_t count;
    while ((count = recv(client.socket, piece, sizeof piece, 0)) > 0)
        client.reader.add({piece, std::size_t(count)});
    // 0 means that the other side has closed. EAGAIN just means that all has been read for now;
    // errors other than this and EINTR end the connection.
    client.gone = count == 0 || (errno != EAGAIN && errno != EINTR);
    // A read can bring several requests or a part of one; the reader keeps the rest for the next
    // round. Requests that came just before the end are still carried out, though their answers
    // aren't sent.
    while (const std::optional<frames::Message> request = client.reader.next())
        answer(client, *request);
    client.gone = client.gone || client.reader.isBroken();
}

// What is due goes out together: an answer arrives with the news that it brings about.
void GameServer::Worker::writeTo(Client& client)
{
    const auto isDue = [now = Clock::now()](const Piece& piece) { return piece.due <= now; };
    while (!client.gone && !client.pieces.empty() && isDue(client.pieces.front())) {
        Piece& piece = client.pieces.front();
        const bool more = !piece.last && client.pieces.size() > 1 && isDue(client.pieces[1]);
        // MSG_NOSIGNAL makes a closed connection an error of this call; the signal SIGPIPE would
        // end the process.
        const ssize_t count = send(
            client.socket, piece.bytes.data(), piece.bytes.size(), MSG_NOSIGNAL | (more ? MSG_MORE : 0));
        if (count < 0) {
            client.gone = errno != EAGAIN && errno != EINTR;
            return;
        }
        // After a partial send the rest stays in front with its old due time, so waitForWork
        // watches for room and the next call goes on from there.
        piece.bytes.erase(0, std::size_t(count));
        if (!piece.bytes.empty())
            return;
        client.gone = piece.last;
        client.pieces.pop_front();
    }
}

void GameServer::Worker::remember(const frames::Message& request)
{
    received.push_back(request);
    receivedBytes += request.body.size();
    // The oldest go first: with 3 MiB kept, a new body of 2 MiB exceeds the 4 MiB and pushes out
    // the earlier ones until the sum fits. A body above the limit by itself isn't kept either.
    for (; receivedBytes > mostReceived; received.pop_front())
        receivedBytes -= received.front().body.size();
}

void GameServer::Worker::answer(Client& client, const frames::Message& request)
{
    remember(request);
    Mishap mishap;
    // One mishap is used up by each request, in the order in which they were set. A default one
    // changes nothing.
    if (!mishaps.empty()) {
        mishap = std::move(mishaps.front());
        mishaps.pop_front();
    }
    // The request has been remembered, but its handler doesn't run, so the world stays as it was.
    // A `fail` further down skips the handler too, but sends an outcome.
    if (mishap.silent)
        return;
    // Needed here as well as in serve, which leaves it out while the clock is held.
    letTimePass();
    const Value fields = catalogue.decode(request.name, request.body).value_or(Value());
    std::string bytes = mishap.fail != 0 ? outcome(request.name, Refusal{mishap.fail})
                                         : answerTo(client, request.name, fields);
    bytes = mishap.before + bytes + mishap.after;
    if (mishap.cut)
        bytes.resize(bytes.size() / 2);

    Clock::time_point due = Clock::now()
        + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(mishap.delay));
    if (mishap.split) {
        // Each byte is due 2 ms after the one before, so an answer of 10 bytes takes 20 ms on top
        // of the delay.
        for (const char byte : bytes)
            client.pieces.push_back({std::string(1, byte), due += pauseInSplit});
    } else
        client.pieces.push_back({std::move(bytes), due});
    // A cut answer of 40 bytes ends after 20, and the connection with it.
    client.pieces.back().last = mishap.cut;
    // Called after the answer is queued, so that the news which the request has caused arrives
    // behind it.
    sendPushes();
}

std::string GameServer::Worker::answerTo(Client& client, const std::string& name, const Value& request)
try {
    if (name == "login.LoginReq")
        return reply(server::accounts::userOf(*world, request), name, request);
    // A successful login goes on to reply under the account that it has just set. A refused one
    // leaves through the catch below.
    if (name == "login.LoginGameReq" || name == "login.ReLoginGameReq")
        logIn(client, request["game_token"], name == "login.ReLoginGameReq");
    server::require(client.account.has_value(), Refusal::notLoggedIn);
    return reply(*client.account, name, request);
} catch (const Refusal refusal) {
    return outcome(name, refusal);
} catch (const std::exception& error) {
    // Whatever else a handler throws ends here as a fault for this one request, and the thread
    // goes on serving the others.
    std::fprintf(stderr, "game server: %s: %s\n", name.c_str(), error.what());
    return outcome(name, Refusal::fault);
}

// An account is in use in one place. Who logs in later takes it over, and who has only lost his connection
// doesn't take it back.
void GameServer::Worker::logIn(Client& client, const Value& token, bool isReturn)
{
    const std::string account = server::accounts::holderOf(*world, token);
    const Value isIn = world->attempt(
        [&] { return Value(server::accounts::enterGame(*world, account, token, isReturn)); });
    if (!isIn) {
        tellOffline(client);
        throw Refusal::inUseElsewhere;
    }
    // Any other connection of the account is told and loses it but stays open; its next requests
    // are refused as not logged in. So an account belongs to one client at most, which sendPushes
    // can count on.
    for (Client& other : clients)
        if (&other != &client && other.account == account) {
            tellOffline(other);
            other.account.reset();
        }
    client.account = account;
}

void GameServer::Worker::tellOffline(Client& client)
{
    client.pieces.push_back(
        {frame("login.OfflineNotify", {{"result_id", int(Refusal::inUseElsewhere)}}), Clock::now()});
}

// Some requests have no reply of their own, only an outcome.
std::string GameServer::Worker::reply(
    const std::string& account, const std::string& name, const Value& request)
{
    // The last "Req" is replaced: login.ReLoginGameReq becomes login.ReLoginGameRes.
    const std::string message = name.substr(0, name.rfind("Req")) + "Res";
    Value fields
        = server::fill(wanted[message], [&](std::string_view what) { return moment(what, account); });
    // A reply that was set beforehand takes the place of the handler, which then doesn't run and
    // changes nothing.
    if (!fields)
        fields = server::handle(*world, account, name, request);
    // Looked at after the handler, whose work has to be done even when there is no message to tell
    // of it.
    if (!catalogue.isKnown(message))
        return outcome(name, Refusal::none);
    const std::string bytes = frame(message, fields ? fields : Value::record());
    return bytes.empty() ? outcome(name, Refusal::fault) : bytes;
}

std::string GameServer::Worker::outcome(const std::string& request, Refusal code)
{
    return frame("result.ResultInfoPush", {{"message_req_name", request}, {"result_id", int(code)}});
}

std::string GameServer::Worker::frame(const std::string& message, const Value& fields)
{
    try {
        if (const auto bytes
            = frames::write(frames::Direction::toClient, message, catalogue.encode(message, fields)))
            return *bytes;
        // Caught just below, so that a message that is too long is logged like one that can't be
        // encoded. The empty text makes reply send a fault instead.
        throw std::runtime_error("is too long");
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "game server: %s: %s\n", message.c_str(), error.what());
        return "";
    }
}

Value GameServer::Worker::moment(std::string_view name, const std::string& account)
{
    if (name == "port")
        return port;
    if (name == "token")
        return world->attempt([&] { return server::accounts::newToken(*world, account); });
    return {};
}

GameServer::GameServer(const Settings& settings)
    : folder(settings.folder)
    , worker(std::make_unique<Worker>(settings))
{
}

GameServer::~GameServer() = default;

int GameServer::port() const
{
    return worker->port;
}

server::Web& GameServer::web()
{
    const std::lock_guard lock(turn);
    // Made at the first call, under the lock so that two callers don't make two. It gets a
    // function rather than the world itself, and so takes its turn whenever it asks for the world.
    if (!webSide)
        webSide = std::make_unique<server::Web>(folder, port(), [this] { return world(); });
    return *webSide;
}

std::vector<GameServer::Request> GameServer::requests()
{
    const std::lock_guard lock(turn);
    return worker->takeRequests();
}

void GameServer::setReply(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(turn);
    // A copy, so that later changes to the caller's value don't reach the reply.
    worker->wanted.set(message, fields.copy());
}

std::shared_ptr<server::World> GameServer::world()
{
    // The pointer doesn't own the world but the turn: the server's thread stands still until the
    // last copy is gone. Let go of it on the thread that asked for it, as a mutex requires, and
    // before the GameServer ends. The same thread may call the other methods meanwhile, since the
    // mutex is recursive.
    const auto lock = std::make_shared<std::unique_lock<std::recursive_mutex>>(turn);
    return {worker->world.get(), [this, lock](server::World* held) {
                server::letHappen(*held); // whatever the clock says: its records may have been changed
                worker->sendPushes();
            }};
}

std::shared_ptr<server::User> GameServer::user(const std::string& account)
{
    const auto held = world();
    // The deleter keeps `held`, so the turn lasts as long as the user does, and he is deleted
    // before the world is let go.
    return {new server::User(held->user(account)), [held](server::User* user) { delete user; }};
}

void GameServer::push(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(turn);
    worker->push(message, fields);
}

void GameServer::disconnect()
{
    const std::lock_guard lock(turn);
    worker->disconnect();
}

void GameServer::next(const Mishap& mishap)
{
    const std::lock_guard lock(turn);
    worker->mishaps.push_back(mishap);
}

std::string GameServer::frame(const std::string& message, const Value& fields)
{
    const std::lock_guard lock(turn);
    return worker->frame(message, fields);
}
