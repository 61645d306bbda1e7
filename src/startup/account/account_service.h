// Asks the service that keeps the maker's own accounts. Its addresses hold passwords and codes, so nobody
// logs them, and they go out encrypted or not at all.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/stage/node.h"

namespace accountService {

struct Reply {
    Value fields; // none when no answer came, or one that isn't the service's

    bool succeeded() const { return fields["status"] == Value("success"); }
    // For the user: what has failed, and why if that is known.
    std::string problem(std::string_view failure = "") const;
};

// The query is built by the native layer: SdkManager's method of that name gets the arguments.
struct Request {
    std::string_view path, queryBuilder;
    Value arguments = Value::list();
};
Reply ask(const Request& request); // waits for the answer
// Goes on at once. The handler hears of the answer as long as the node that asks is on the stage.
void post(const Request& request, Node& asking, std::function<void(const Reply& reply)> handler);

}
