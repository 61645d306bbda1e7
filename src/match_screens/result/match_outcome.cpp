/*
 * Gathers a match from what sceneGame has kept of it, the server's settlement and the loot left
 * with SceneManager. The constructor reads all of it once, and the methods answer from these
 * copies. Making an outcome also uses up the loot, so a second one for the same match would find
 * none. Who won and how a head is drawn both rest on isUsers(), as the user may be either team.
 */
#include "match_screens/result/match_outcome.h"

#include <utility>

#include "core/json.h"
#include "engine/widgets/image.h"
#include "foundation/data/match_teams.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"
#include "match_screens/scene_game.h"

namespace {

using court::MATCH_MODE;

constexpr int usualTraining = 7; // the tier of players of whom none is told

// The server has told it before the match. Any match's result forgets it, so that no later one shows it.
Value takeLoot(MATCH_MODE mode)
{
    // Both are read before both are cleared, whatever the mode, so nothing is left over for a
    // match of another kind.
    const Value drinks = SceneManager::getKeepData("pvp_battle_value"),
                items = SceneManager::getKeepData("pvp_battle_item");
    SceneManager::keepData("pvp_battle_value", {});
    SceneManager::keepData("pvp_battle_item", {});
    return mode == MATCH_MODE::Challenge ? drinks : mode == MATCH_MODE::GOD_EQUIP ? items : Value();
}

}

MatchOutcome::MatchOutcome(MATCH_MODE played, Value given)
    : mode(played)
    , settlement(std::move(given))
    , loot(takeLoot(played))
{
    const sceneGame::Played& match = sceneGame::played();
    for (std::size_t team = 0; team < 2; ++team) {
        names[team] = match.report.teamNames[team].text();
        clubs[team] = match_teams::clubNumber(match.report.teamIds[team].number());
    }
    score = match_screens::analysis(match.report);
    // Text that can't be parsed leaves an empty Value.
    input = json::parse(match.input_data_for_battle_report).value.value_or(Value());
}

bool MatchOutcome::isUsers(int team) const
{
    const cUserData::User& user = cUserData::user();
    const int club = match_teams::clubNumber(user.jrv_team_id);
    // If both teams wear the user's badge, the name decides: the second team is his when it bears
    // his name, otherwise the first is.
    const bool isSecond = clubs[1] == club && names[1] == user.user_name; // another may have the same badge
    const bool isFirst = clubs[0] == club && !isSecond;
    // True for exactly one of the two teams, since whatever isn't found to be the first counts as
    // the second.
    return isFirst == (team == 0);
}

int MatchOutcome::stars() const
{
    const bool isRated = mode != MATCH_MODE::SANGUO && mode != MATCH_MODE::TRIAL;
    // The settlement's rating counts only when the first team has won; SANGUO and TRIAL give 0
    // whatever it says.
    return firstWon() && isRated ? settlement["battle_star_rating"].integer() : 0;
}

double MatchOutcome::roleExperience() const
{
    return firstWon() ? settlement["award_role_exp"].number() : 0;
}

Value MatchOutcome::general() const
{
    if (mode == MATCH_MODE::SANGUO)
        for (const Value& reward : settlement["item_tempalte_id_vec"])
            if (IconManager::isSanguoSoul(reward["item_template_id"]))
                return reward["item_template_id"];
    return {};
}

int MatchOutcome::player(int team, int slot) const
{
    const std::vector<int>& players = score.players[std::size_t(team)];
    // Slot 3 is at index 2, and a slot beyond the end of the lineup is nobody. The slot has to be
    // at least 1, as a lower one isn't caught here.
    return slot <= int(players.size()) ? players[std::size_t(slot) - 1] : 0;
}

const match_screens::PlayerScore& MatchOutcome::scoreOf(int team, int slot) const
{
    // Static, because a reference to it is returned and has to stay valid after the call.
    static const match_screens::PlayerScore nothing;
    const auto& scores = score.personal_datas[std::size_t(team)];
    const auto found = scores.find(player(team, slot));
    return found == scores.end() ? nothing : found->second;
}

Value MatchOutcome::described(int team, int slot) const
{
    // Records of a Value are counted from 1, so team 0 is record 1, while the slot already fits as
    // it is.
    return input.at(std::size_t(team) + 1)["players"].at(std::size_t(slot));
}

void showTeams(
    const Node& page, const MatchOutcome& match, std::string_view firstScore, std::string_view secondScore)
{
    const std::array<std::string_view, 2> scores{firstScore, secondScore};
    const std::array<std::string, 2> sides{"A", "B"};
    for (std::size_t team = 0; team < 2; ++team) {
        page.get<Widget>(scores[team]).setText(std::to_string(match.score.scores[team]));
        page.get<Widget>(sides[team] + "_PlayerName").setText(match.names[team]);
        const bool isArmy = team == 1 && match.mode == MATCH_MODE::SANGUO;
        page.get<Image>(sides[team] + "_Head_Photo")
            .setPicture(isArmy ? "Icon-SanGuo-Team-ip.png" : cUserData::clubLogo(match.clubs[team], true),
                From::file);
    }
}

void showHead(Widget& card, const MatchOutcome& match, int team, int slot)
{
    const int id = match.player(team, slot);
    const Value told = match.described(team, slot);
    if (match.isUsers(team)) {
        IconManager::loadPlayerNew(card, id);
    } else { // the user may own the same player, but this one is another's
        IconManager::loadFightPlayer(card, id, {{"stars", told["star"]}, {"level", told["level"]}});
        card.maybe<Widget>("Players_Level_Background").setVisible(told.has("level"));
    }
    // Without a train_lv in the input the border is that of the usual tier.
    const int training = told["train_lv"].integer(usualTraining);
    card.get<Image>("Avatar_Quality_Violet_2_Background")
        .setPicture(IconManager::playerBorder(training).icon, From::file);
}
