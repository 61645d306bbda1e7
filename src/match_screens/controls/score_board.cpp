/*
 * Looks up the widgets of the layout's top bar once and keeps references to them, so the layout
 * must outlive the board. Names, logos and tactics icons are set at construction, while update()
 * rewrites the quarter, both clocks and the scores from the match. update() leaves the icons
 * alone, so a change of tactics needs a call of showTactics().
 */
#include "match_screens/controls/score_board.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"

namespace {

// Those of the board's digits, in their order; the clock has only the first ones.
constexpr std::string_view quarterCharacters = "0123456789TH:SNRD", clockCharacters = "0123456789TH:";
constexpr std::array<std::string_view, 4> quarters{"1ST", "2ND", "3RD", "4TH"};

ScoreBoard::Side sideOf(const Widget& layout, const std::string& who, int number)
{
    const auto& board = layout.get<Widget>("Top-Information");
    return {board.get<Widget>(who + "Name"), board.get<Widget>(who + "Score"),
        board.get<Image>("JRV-LOGO-" + std::to_string(number)), board.get<Image>(who + "Tactics/Image_41")};
}

}

ScoreBoard::ScoreBoard(const Widget& layout, const court::Match& ownMatch)
    : sides{sideOf(layout, "player", 1), sideOf(layout, "enemy", 2)}
    , match(ownMatch)
    , quarter(layout.get<Widget>("Top-Information/quartersName"))
    , matchTime(layout.get<Widget>("Top-Information/matchTime_All"))
    , shotTime(layout.get<Widget>("Top-Information/matchTime"))
{
    for (int team = 0; team < 2; ++team)
        showTeam(team);
    // Fills in the clocks and scores at once, so that the layout's own texts don't show until the
    // first frame.
    update();
}

void ScoreBoard::showTeam(int team)
{
    const Side& side = sides.at(std::size_t(team));
    side.name.setText(match.report().teamNames.at(std::size_t(team)).text());
    // Team 1 has no club logo in this mode, so a fixed picture stands in for it.
    const bool isArmy = team == 1 && match.mode == court::MATCH_MODE::SANGUO;
    side.logo.setPicture(
        isArmy ? "Icon-SanGuo-Team-ip.png" : cUserData::clubLogo(match.team(team).club(), true), From::file);
    showTactics(team, match.team(team).tactics_id);
}

void ScoreBoard::showTactics(int team, int tacticsId)
{
    IconManager::show(sides.at(std::size_t(team)).tactics, IconManager::tactic(tacticsId));
}

void ScoreBoard::update()
{
    // What comes after the fourth quarter still reads "4TH": quarter 5 gives min(5, 4) = 4 and so
    // entry 3. The quarter must be at least 1, or number - 1 wraps round and at() throws.
    const auto number = std::size_t(std::min(match.match_quarter, 4));
    quarter.setText(mylib::convertNormalString2AtlasText(quarterCharacters, quarters.at(number - 1)));
    const auto& [left, shot] = match.shownTime();
    matchTime.setText(
        mylib::convertNormalString2AtlasText(clockCharacters, Global_Config::getTimerShow(left)));
    shotTime.setText(std::to_string(shot));
    for (int team = 0; team < 2; ++team)
        mylib::updateNumericalLabel(sides.at(std::size_t(team)).score, match.team(team).team_score);
}
