// The user's buildings in the town.
#include "server/handlers.h"

namespace server {

namespace {

const Handlers handlers{
    {"building.BuildingInfoReq", [](const User& user, const Value&) { return user["building"]; }},
};

}

}
