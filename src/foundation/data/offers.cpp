/*
 * Groups the rows of gp_player_data into one list per relation_id, writing each row's own id into
 * it before it joins.
 */
#include "foundation/data/offers.h"

#include <string>

namespace UserTableManager {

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

}
