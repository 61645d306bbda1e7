// A small game server for play on one machine and for the tests; it plays the login server as well. It
// answers each request from the reply files (server/replies.h), and where they have nothing, with an empty
// reply or a success. It knows no rules of the game.
//
// It runs on a thread of its own. All calls may come from any thread; no value is shared with the caller.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/value.h"

class GameServer {
public:
    struct Settings {
        std::string replies; // the folder of the reply files
        std::string package; // the folder that holds "proto_list.txt" and the descriptors
        int port = 0;        // 0: any that is free
    };
    explicit GameServer(const Settings& settings); // throws std::runtime_error
    ~GameServer();

    int port() const;

    struct Request {
        std::string name;
        Value fields;
    };
    std::vector<Request> requests(); // since the last call, in the order in which they came

    void setReply(const std::string& message, const Value& fields); // in place of the file's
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
    std::unique_ptr<Worker> worker;
};
