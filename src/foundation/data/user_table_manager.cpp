#include "foundation/data/user_table_manager.h"

#include "foundation/data/global_data.h"

namespace UserTableManager {

namespace {

Value playerToSkill = Value::record();

}

const Value& getPlayerToSkill()
{
    if (playerToSkill.empty())
        PlayerToSkill();
    return playerToSkill;
}

void PlayerToSkill()
{
    for (const auto& [id, skill] : global_data::activeSkill_data.fields()) {
        playerToSkill.set(skill["binding"].text(), skill);
        skill.set("id", id);
    }
}

Value getPlayerToGP()
{
    const Value byPlayer = Value::record();
    for (const auto& [id, row] : global_data::gp_player_data.fields()) {
        const std::string player = row["relation_id"].text();
        if (!byPlayer.has(player))
            byPlayer.set(player, Value::list());
        row.set("key", id);
        byPlayer[player].push(row);
    }
    return byPlayer;
}

void reset()
{
    playerToSkill = Value::record();
}

}
