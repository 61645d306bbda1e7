#include "foundation/data/user_table_manager.h"

#include "foundation/data/global_data.h"

namespace UserTableManager {

namespace {

Value playerToSkill = Value::record();
Value skills; // the table that it was made from; an update brings another one

}

const Value& getPlayerToSkill()
{
    if (!skills.is(global_data::activeSkill_data))
        PlayerToSkill();
    return playerToSkill;
}

void PlayerToSkill()
{
    skills = global_data::activeSkill_data;
    playerToSkill = Value::record();
    for (const auto& [id, skill] : skills.fields()) {
        playerToSkill.set(skill["binding"].text(), skill);
        skill.set("id", id);
    }
}

}
