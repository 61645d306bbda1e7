/*
 * Unpacks a report, parses it and checks it, throwing at the first check that fails. In what it
 * returns the starters are known, while an unknown substitute stays in the list with id 0.
 */
#include "match_screens/server_report.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "core/codecs.h"
#include "core/json.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/simulation/report_text.h"

namespace {

constexpr std::size_t longestReport = 8 << 20; // bytes; usual ones have some 100,000

void require(bool holds, const std::string& otherwise)
{
    if (!holds)
        throw std::runtime_error("the server's match report " + otherwise);
}

}

simulation::MatchReport readServerReport(std::string_view stream)
{
    const auto text = codecs::inflate(stream, longestReport);
    require(text.has_value(), "is missing or damaged");
    // Text that isn't JSON becomes an empty Value, which is left to the checks below.
    simulation::MatchReport report = simulation::readReport(json::parse(*text).value.value_or(Value()));
    require(report.attackTeamIndex == 1 || report.attackTeamIndex == 2, "doesn't say who attacks first");
    for (auto& players : report.reportPlayers) {
        players.resize(std::min(players.size(), simulation::mostPlayers));
        for (simulation::ReportPlayer& player : players)
            if (!global_data::player_data[player.playerId])
                player.playerId = 0;
        // The length of the run of known players from the front, since unknown ones have just
        // become 0. A list that is too short fails as well.
        const auto known
            = std::ranges::find(players, 0, &simulation::ReportPlayer::playerId) - players.begin();
        require(known >= game_config::NUM_PLAYERS, "names a starter whom nobody knows");
    }
    return report;
}
