/*
 * Guards the kept records against replies that speak of another player: fields are written only
 * when the id matches, and otherwise the players are requested again.
 */
#include "players/role_update.h"

#include "foundation/user/kept.h"
#include "protocol/actions/team.h"

namespace role_update {

bool isAbout(const Value& player, const Value& told)
{
    if (told["role_template_id"].number() == player.number())
        return true;
    Actions::RoleInfoReq();
    return false;
}

bool write(const Value& player, const Value& told, std::span<const std::string_view> fields)
{
    if (!isAbout(player, told))
        return false;
    const Value role = kept::role(player);
    // Without a kept record nothing is written, yet the answer is true, since it only tells whom
    // the reply was about.
    for (const std::string_view field : fields)
        if (role && told.has(field))
            role.set(field, told[field]);
    return true;
}

bool write(const Value& player, const Value& told, std::initializer_list<std::string_view> fields)
{
    return write(player, told, std::span(fields.begin(), fields.size()));
}

}
