/*
 * Tells whether the user has won and sets the ratings of the starters against each other, slot by
 * slot. The ratings are worked out here from the box score. All bars share one scale, so a first
 * pass finds the best rating of both teams before a second one draws.
 */
#include "match_screens/result/competition_page.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "foundation/effects/effects.h"
#include "match_screens/result/team_bar.h"

namespace {

constexpr std::array<std::string_view, 5> bars{
    "Defeng", "Lanban", "Zhugong", "Qiangduan", "Gaimao"}; // by slot

int ratingOf(const match_screens::PlayerScore& player)
{
    // For example hit 10, steal 2, rebounds 1 and 4, cap 1, hit3 2 and hit_dunk 1 give 10 + 2 + 15
    // + 2 + 2 + 2 = 33.
    return player.hit + player.steal + 3 * (player.rebound_atk + player.rebound_def) + 2 * player.cap
        + player.hit3 + 2 * player.hit_dunk;
}

}

CompetitionPage::CompetitionPage(const MatchOutcome& played)
    : ResultPage("Game_Result_Competition.json", played)
{
    const bool won = match.userWon();
    get<Widget>("Title_Victory").setVisible(won);
    get<Widget>("Title_Failure").setVisible(!won);
    if (won)
        inMiddle(get<Widget>("Panel_Victory"), cFX::createLightCircle());

    const auto rating = [&](int team, int slot) { return ratingOf(match.scoreOf(team, slot)); };
    int best = 0;
    for (int slot = 1; slot <= int(bars.size()); ++slot)
        best = std::max({best, rating(0, slot), rating(1, slot)});
    for (int slot = 1; slot <= int(bars.size()); ++slot)
        for (const int team : {0, 1})
            TeamBar(*this, team, bars[std::size_t(slot) - 1])
                .show(rating(team, slot), best, std::to_string(rating(team, slot)));
}
