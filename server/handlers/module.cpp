// Which parts of the game are switched on for everybody.
#include "server/handlers.h"

namespace server {

namespace {

// The town asks for this whenever it opens, which is the moment to tell of what is new.
Value showModules(const User& user, const Value&)
{
    user.push("notify.GameInfoNotify", newsFor(user));
    return user.world["module"];
}

const Handlers handlers{{"module.UserModuleInfoReq", showModules}};

}

}
