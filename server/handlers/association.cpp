// Guilds: which there are, and how a member leaves his.
#include "server/handlers.h"

namespace server {

namespace {

Value guilds(const User& user)
{
    return user.world["association"]["asso_brief"];
}

// Who names none is told of all.
Value findGuilds(const User& user, const Value& request)
{
    if (!request.has("association_id"))
        return {{"asso_brief", guilds(user)}};
    const Value guild = find(guilds(user), "association_id", request["association_id"].number());
    return {{"asso_brief", Value::list({require(guild, Refusal::noSuchGuild)})}};
}

Value quit(const User& user, const Value&)
{
    const Value info = user.info(), guild = find(guilds(user), "association_id", info["guild_id"].number());
    require(bool(guild), Refusal::inNoGuild);
    guild.set("cur_number", guild["cur_number"].number() - 1);
    info.set("guild_id", 0);
    return {};
}

const Handlers handlers{
    {"association.FindAssociationReq", findGuilds},
    {"association.QuitAssociationReq", quit},
};

}

}
