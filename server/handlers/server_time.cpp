// What time it is here.
#include "server/handlers.h"

namespace server {

namespace {

const Handlers handlers{
    {"server_time.ServerTimeReq",
        [](const User& user, const Value&) -> Value {
            // The time comes from the world's clock, whichever user asks for it.
            return {{"server_timestamp", user.world.clock.now()}};
        }},
};

}

}
