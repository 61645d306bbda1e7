// Where the user goes when his token has been accepted, which is the connection's business (game_server.cpp).
#include "server/handlers.h"

namespace server {

namespace {

Value enter(const User& user, const Value&)
{
    if (const Value paid = user["pay"]["pay_back"])
        user.push("pay.PayBackNotify", paid);
    const Value info = user.info();
    if (info["user_name"].text().empty())
        return {{"result", "kCreatePlayer"}};
    return {{"result", info.has("jrv_team_id") ? "kEnterGame" : "kCreateTeam"}};
}

const Handlers handlers{
    {"login.LoginGameReq", enter},
    {"login.ReLoginGameReq", [](const User&, const Value&) { return Value(); }},
};

}

}
