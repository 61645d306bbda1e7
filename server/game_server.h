// A small game server for play on one machine and for the tests. It plays the login server as well, and the
// services that a client asks over HTTP (web.h).
// Its world (world.h) lasts as long as the server or, in a file, for ever. Its rules stand in handlers/. A
// request without a handler is answered as a fault of the server's own, and its output says so.
//
// It runs on a thread of its own. All calls may come from any thread.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/value.h"
#include "foundation/device/game_config.h"
#include "server/user.h"
#include "server/web.h"

class GameServer {
public:
    struct Settings {
        std::string folder;  // with start/ in it
        std::string package; // the folder of the asset package: design tables and messages
        int port = 0;        // 0: any that is free
        std::string season{game_config::season()}; // whose events are on
        std::string worldFile{};                   // in which the world outlives the server; else in memory
    };
    explicit GameServer(const Settings& settings); // throws std::runtime_error
    ~GameServer();

    int port() const;
    server::Web& web(); // begins to listen when first asked for

    struct Request {
        std::string name;
        Value fields;
    };
    // Since the last call, in the order in which they came. Of very many only the latest are kept.
    std::vector<Request> requests();

    // To set the stage, or to see what has become of it: server.user("1")->give(server::id::gold, 500).
    // The server waits as long as this is held, so let it end with its statement. Of what it gives keep
    // numbers and texts, but no lists and records.
    std::shared_ptr<server::User> user(const std::string& account);
    std::shared_ptr<server::World> world();

    void setReply(const std::string& message, const Value& fields); // in place of the server's own
    // To everybody who is logged in; has been sent when the call returns.
    void push(const std::string& message, const Value& fields);
    void disconnect(); // everybody, at once

    // What happens to the next answer; further calls speak for the answers after it.
    struct Mishap {
        int fail = 0;            // an outcome push with this code instead
        double delay = 0;        // seconds
        bool split = false;      // comes byte by byte, with pauses
        bool cut = false;        // ends in the middle, and with it the connection
        bool silent = false;     // never comes
        std::string before = ""; // bytes that come in the same go
        std::string after = "";
    };
    void next(const Mishap& mishap);
    // A message as bytes, for `before` and `after`.
    std::string frame(const std::string& message, const Value& fields);

private:
    class Worker;
    const std::string folder;
    std::unique_ptr<Worker> worker;
    std::unique_ptr<server::Web> webSide;
};
