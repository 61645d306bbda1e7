/*
 * Shows the opponent of the current ladder round with his players and leads from there to the
 * match. A challenge closes the layer, makes sure that teams and roles are known, and opens the
 * lineup screen. That screen gets beginMatch as its callback, which asks the server first and
 * changes to the battle only if that succeeds.
 */
#include "modes/ladder/back_competitor_information_layer.h"

#include <vector>

#include "core/text.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "modes/ladder/record.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"

namespace {

constexpr int ladderMatch = int(court::MATCH_MODE::BB);

bool knowsTeams()
{
    // Data that has been kept spares the request. Otherwise the request's result decides, and a
    // failure ends the challenge quietly.
    return SceneManager::getKeepData("TeamInfoRes") || Actions::TeamInfoReq();
}

}

BackCompetitorInformationLayer::BackCompetitorInformationLayer()
    : PlayerInfoLayer(std::string_view("Back_Competitor_Information.json"))
    , opponent(ladder::opponent(ladder::record(), ladder::currentRound(ladder::record())))
{
    showUser(opponent);
    get<Widget>("Label_Info")
        .setText(text::format("%d/%d", {ladder::currentRound(ladder::record()), ladder::rounds}));
    std::vector<Player> players = usersPlayers(ladder::record()["target_team"]);
    // Only the id is emptied. The entry stays in the list, so the players after him don't move up.
    for (Player& player : players)
        if (!global_data::player_data[player.id])
            player.id = {}; // nobody knows what he looks like
    showPlayers("Back_Mainteam", players, Empty::frame);
    get<Widget>("Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Challenge").onTap([this] { challenge(); });
}

void BackCompetitorInformationLayer::challenge()
{
    removeSelf();
    // The callback holds the club id itself and calls a static method, so it doesn't need this
    // layer, which has been removed by then.
    if (knowsTeams() && kept::askRoles())
        SceneManager::openLayer<TeamSettingLayer>(
            [club = opponent["jrv_team_id"]] { beginMatch(club); }, kept::backToBackTeam);
}

void BackCompetitorInformationLayer::beginMatch(const Value& club)
{
    if (Actions::BackToBackBattleBeginReq())
        SceneManager::tranforScene(scene_mode::battle,
            {{"match", ladderMatch}, {"stage", 1}, {"isHome", false}, {"hadWon", false}, {"club_id", club}});
}
