// One way to the network for requests, package downloads and server connections. Most of them move on
// together on the main thread, whenever background::progress() is called.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace transfer {

struct Order {
    std::string url; // never logged: it may hold passwords
    std::optional<std::string> post;
    std::vector<std::string> headers;
    double limit = 0;         // seconds for the whole transfer; 0: no limit
    double connectLimit = 10; // seconds
    double stallLimit = 0;    // seconds without a byte; 0: no limit
    std::size_t sizeLimit = 0;
    std::function<bool(std::string_view)> receive; // takes the answer piece by piece; false ends the transfer
    // 0: no answer. Called in progress(), which waits call too, so it stores the result and runs no handler.
    std::function<void(int status)> done;
    bool connectOnly = false; // stops at the connection, which takeSocket() then gives
};

class Transfer {
public:
    virtual ~Transfer() = default; // ends what is under way, and done() is not called any more
    virtual int takeSocket() = 0;  // -1 when there is none
};

std::unique_ptr<Transfer> start(Order order);

// The same on a thread of its own, which waits for the end. Answers the status; `done` isn't called. What
// `goesOn` says is asked some fifty times a second. The thread's next order to the same server uses the
// connection again.
int carryOut(Order order, const std::function<bool()>& goesOn);

// For tests, as http.h describes them.
void redirectTo(std::string_view hostAndPort);
void failNext(int times);

}
