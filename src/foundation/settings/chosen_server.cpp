#include "foundation/settings/chosen_server.h"

#include "foundation/data/global_data.h"
#include "foundation/settings/game_save.h"

Value chosenServer()
{
    const cGameSave::Settings& chosen = cGameSave::settings();
    const auto [area, place] = chosen.cur_server;
    const Value& areas = global_data::game_servers;
    const Value atPlace = areas.at(std::size_t(area)).at(std::size_t(place));
    // The place alone decides only when no id is saved; otherwise the entry there must carry that
    // id.
    if (atPlace && (chosen.serverid.empty() || atPlace["serverid"].text() == chosen.serverid))
        return atPlace;
    Value standIn = atPlace ? atPlace : areas.at(1).at(1);
    for (const Value& servers : areas) {
        for (const Value& server : servers) {
            if (!chosen.serverid.empty() && server["serverid"].text() == chosen.serverid)
                return server;
            // An entry at the saved place goes before the default one.
            if (!atPlace && server["isDefault"])
                standIn = server;
        }
    }
    return standIn;
}
