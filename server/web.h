// What the game asks over HTTP: updates, the list of servers, the announcement, the accounts, and orders for
// what is paid with money.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/value.h"
#include "server/world.h"

namespace server {

class Web {
public:
    // The folder's files in updates/ are newer than those of the game's package. The world is held as long as
    // what the call gives.
    using HoldWorld = std::function<std::shared_ptr<World>()>;
    Web(const std::string& folder, int gamePort, HoldWorld holdWorld);
    ~Web();

    // What a client is told of its servers, as its settings file has it.
    Value clientSettings() const;

    // Every client has to fetch the file from now on.
    void publish(const std::string& file, const std::string& bytes);

    // What happens to the next requests whose paths begin so.
    struct Mishap {
        int times = 1;
        int status = 200;
        std::optional<std::string> body = {}; // in place of the right one
        double delay = 0;                     // seconds
        bool cut = false;                     // ends in the middle
    };
    void next(const std::string& path, const Mishap& mishap);

    std::vector<std::string> requests(); // their paths since the last call

private:
    class Host;
    std::unique_ptr<Host> host;
};

}
