// The tactics that the user's players know.
#include "server/handlers.h"

namespace server {

namespace {

const Handlers handlers{
    {"tactics.TacticsInfoReq", [](const User& user, const Value&) { return user["tactics"]; }},
};

}

}
