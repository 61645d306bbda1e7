// Shows how a match is described to the simulation and to the server.
//
//     match_input --tables DIR CASE.json
//
// A case holds what the game knows when the match begins, all of it as far as the mode needs it:
//
//     entry     the match: {match, stage, isHome, club_id, select_general_index, hadWon}; kinds.h of
//               match/court/ numbers the modes, and 6 needs nothing else
//     user      {user_name, jrv_team_id}
//     config    {NO_VERIFY_PVE}
//     cache     the server's replies, by the names under which they are kept; `prepare_data` in base64, or as
//               the JSON that it stands for
//
// It prints {"simulated": TEXT, "submitted": TEXT}, or {"error": TEXT} when there can't be such a match.
#include <cstdio>
#include <exception>

#include "core/codecs.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"
#include "match_screens/opening/prepare_match.h"
#include "read_files.h"

namespace {

// Those that the folder has.
void loadTables(const std::string& folder)
{
    using namespace global_data;
    for (std::size_t i = 0; i < tableFiles.size(); ++i)
        if (const std::string path = folder + "/" + std::string(tableFiles[i].file); files::readExact(path))
            state.fields[i + 1] = readJson(path);
    const Value players = state.fields[DATA::player_data];
    for (const auto& [id, row] : state.fields[DATA::playerlist_pve].fields())
        if (!players.has(id))
            players.set(id, row);
}

void keepReplies(const Value& cache)
{
    for (const auto& [name, reply] : cache.fields()) {
        if (const Value data = reply["data"], told = data["prepare_data"]; told) {
            const bool isText = told.kind() == Value::Kind::text;
            const auto stream = isText ? codecs::fromBase64(told.text()) : std::nullopt;
            data.set(
                "prepare_data", stream.value_or(codecs::deflate(isText ? told.text() : json::write(told))));
        }
        SceneManager::keepData(name, reply);
    }
}

Value prepare(const Value& match)
{
    cUserData::user().user_name = match["user"]["user_name"].text();
    cUserData::user().jrv_team_id = match["user"]["jrv_team_id"].integer();
    game_config::NO_VERIFY_PVE
        = !match["config"].has("NO_VERIFY_PVE") || match["config"]["NO_VERIFY_PVE"].truth();
    keepReplies(match["cache"]);
    try {
        const auto [simulated, submitted, pitch] = match_screens::prepareMatch(match["entry"]);
        return {{"simulated", simulated}, {"submitted", submitted}};
    } catch (const std::exception& error) {
        return {{"error", error.what()}};
    }
}

}

int main(int count, char** arguments)
try {
    const TablesAndFile given(count, arguments);
    loadTables(given.tables);
    std::puts(json::write(prepare(readJson(given.file))).c_str());
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "match_input: %s\n", error.what());
    return 1;
}
