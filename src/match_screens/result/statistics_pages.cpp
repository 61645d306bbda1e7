/*
 * Builds the statistics pages from layouts and fills them from a MatchOutcome, keeping nothing
 * between calls. The Count functions turn a PlayerScore into one number, and the tables of rows
 * and columns pair them with layout names or captions. teams sums the counts over a team, duel
 * sets the two players of one slot against each other, and players lays the columns side by side
 * in parts. turnColumns reads its state from the positions of those parts, so it needs a page that
 * players has made.
 */
#include "match_screens/result/statistics_pages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <string_view>
#include <vector>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match_screens/result/team_bar.h"

namespace {

using match_screens::PlayerScore;

// --- what is counted

using Count = int (*)(const PlayerScore& player);

constexpr Count score = [](const PlayerScore& player) { return player.score; };
constexpr Count twos = [](const PlayerScore& player) { return player.hit; };
constexpr Count threes = [](const PlayerScore& player) { return player.hit3; };
constexpr Count threesTried = [](const PlayerScore& player) { return player.shoot3; };
constexpr Count dunks = [](const PlayerScore& player) { return player.hit_dunk; };
constexpr Count shots = [](const PlayerScore& player) { return player.hit + player.hit3 + player.hit_dunk; };
constexpr Count shotsTried
    = [](const PlayerScore& player) { return player.shoot + player.shoot3 + player.shoot_dunk; };
constexpr Count assists = [](const PlayerScore& player) { return player.assists; };
constexpr Count steals = [](const PlayerScore& player) { return player.steal; };
constexpr Count blocks = [](const PlayerScore& player) { return player.cap; };
constexpr Count rebounds = [](const PlayerScore& player) { return player.rebound_atk + player.rebound_def; };
constexpr Count reboundsInAttack = [](const PlayerScore& player) { return player.rebound_atk; };

// --- the teams

struct TeamRow {
    std::string_view bar;
    Count count, tried = nullptr;
};
// The names only address widgets in the layout; the function paired with one decides what its bar
// shows. Where a second function stands, the text becomes made/tried.
constexpr TeamRow teamRows[]{{"Zhugong", rebounds}, {"Gaimao", assists}, {"Mingzhong", steals},
    {"3fen", blocks}, {"Defeng", threes, threesTried}, {"Jineng", shots, shotsTried}, {"Lanban", dunks},
    {"Qiangduan", reboundsInAttack}};

// Goes through the team's entries in the score rather than through its slots, so whoever has an
// entry counts.
int total(const MatchOutcome& match, int team, Count count)
{
    int sum = 0;
    for (const auto& [id, player] : match.score.personal_datas[std::size_t(team)])
        sum += count(player);
    return sum;
}

// --- two starters against each other

struct DuelRow {
    Count count, tried = nullptr;
    bool comparesRates = false; // how many of those that were tried
};
// The order is that of the lines Progress_01 and on in the layout. Only the threes are compared by
// rate; the shots show their tries, but their bar weighs the made ones.
constexpr DuelRow duelRows[]{{score}, {shots, shotsTried}, {threes, threesTried, true}, {dunks}, {rebounds},
    {assists}, {blocks}, {steals}};

// The place in this list gives the number of the label: rebound goes to Num_01, dribble to Num_09.
constexpr std::array<std::string_view, 9> abilities{
    "rebound", "dunk", "disturb", "steal", "block", "point2", "point3", "pass", "dribble"};

std::string nameOf(int player)
{
    return global_data::player_data[player]["name"].text();
}

void showStarter(const Widget& place, const MatchOutcome& match, int team, int slot)
{
    place.get<Widget>("PG_Text").setText(game_config::ALL_POSITION.at(std::size_t(slot) - 1).chinese);
    place.get<Widget>("JRV_Player_Name").setText(nameOf(match.player(team, slot)));
    showHead(place.get<Widget>("Card"), match, team, slot);
    const Value told = match.described(team, slot), equipment = told["equip_plus"];
    for (std::size_t n = 0; n < abilities.size(); ++n) {
        // Equipment is added before the star buff, which is a percentage of the sum, and the
        // fraction is cut off: 50 + 6 at 110 gives 61.6 and shows 61.
        const double ability = told[abilities[n]].number() + equipment[abilities[n]].number();
        place.get<Widget>(text::format("Num_%02d", {n + 1}))
            .setText(text::number(std::floor(ability * told["star_buff"].number(100) / 100)));
    }
}

// "12", or "5/12" where it matters how often it was tried.
std::string countText(int count, const DuelRow& row, const PlayerScore& player)
{
    return row.tried ? text::format("%d/%d", {count, row.tried(player)}) : std::to_string(count);
}

// Without comparesRates the divisor is 1 and the count itself is compared. With it row.tried must
// be set, and somebody who hasn't tried gets 0 instead of a division by zero.
double compared(const PlayerScore& player, const DuelRow& row)
{
    const int count = row.count(player), tried = row.comparesRates ? row.tried(player) : 1;
    return tried > 0 ? double(count) / tried : 0;
}

void compare(const Widget& line, const DuelRow& row, const PlayerScore& first, const PlayerScore& second)
{
    line.get<Widget>("Label_01").setText(countText(row.count(first), row, first));
    line.get<Widget>("Label_02").setText(countText(row.count(second), row, second));
    // The bar gets the second player's share, as the first one's is cut to a whole number and
    // taken from 100. With 2 of 4 threes against 3 of 10 the rates are 0.5 and 0.3; the first has
    // 62.5%, cut to 62, and the bar gets 38. If both have 0 it stands in the middle.
    const double a = compared(first, row), b = compared(second, row);
    line.get<LoadingBar>("ProgressBar_Red").setPercent(a + b > 0 ? 100 - std::floor(100 * a / (a + b)) : 50);
}

// --- the table of a team

struct Column {
    std::string_view caption;
    Count count, tried = nullptr; // then it is a percentage
};
// Ten columns for eight cells make two parts, of eight and of two. turnColumns goes back and forth
// between just two, so more than sixteen columns would need a change there.
constexpr Column columns[]{{"得分", score}, {"3分", threes}, {"2分", twos}, {"扣篮", dunks},
    {"助攻", assists}, {"抢断", steals}, {"命中率", shots, shotsTried}, {"盖帽", blocks}, {"篮板", rebounds},
    {"进攻篮板", reboundsInAttack}};
// Taken by place, not by name: the first cell of a row holds the part's first column, whatever it
// is called.
constexpr std::array<std::string_view, 8> cells{"Data_Team_Time", "Data_Team_Lanban", "Data_Team_Zhugong",
    "Data_Team_Qiangduan", "Data_Team_Gaimao", "Data_Team_Mingzhong", "Data_Team_3fen", "Data_Team_Defen"};
constexpr double partWidth = 632; // of the columns that are seen together

std::string cellText(const Column& column, const PlayerScore& player)
{
    const int count = column.count(player);
    if (!column.tried)
        return std::to_string(count);
    // Whole-number division cuts the fraction, so 5 of 12 is 41%; nothing tried is 0%.
    const int tried = column.tried(player);
    return std::to_string(tried > 0 ? 100 * count / tried : 0) + "%";
}

// The slots that somebody has.
std::vector<int> takenSlots(const MatchOutcome& match, int team)
{
    // Gaps close up: with slots 1, 2 and 4 taken, the third row belongs to slot 4. players and
    // columnsFrom both use this list, which keeps names and numbers on the same row.
    std::vector<int> taken;
    for (int slot = 1; slot <= MatchOutcome::slots; ++slot)
        if (match.player(team, slot) != 0)
            taken.push_back(slot);
    return taken;
}

std::shared_ptr<Widget> columnsFrom(std::size_t first, const MatchOutcome& match, int team)
{
    const auto part = layouts::get("Game_Report_Total_ScrollView_03_ScrollView.json");
    const std::vector<int> taken = takenSlots(match, team);
    for (std::size_t n = 0; n < cells.size() && first + n < std::size(columns); ++n) {
        const Column& column = columns[first + n];
        part->get<Widget>(text::format("Text_%02d", {n + 1})).setText(column.caption);
        for (std::size_t row = 0; row < taken.size(); ++row)
            part->get<Widget>(text::format("Game_Report_Team_Data_%02d", {row + 1}))
                .get<Widget>(cells[n])
                .setText(cellText(column, match.scoreOf(team, taken[row])));
    }
    return part;
}

}

namespace statistics {

std::shared_ptr<Widget> teams(const MatchOutcome& match)
{
    auto page = layouts::get("Game_Report_Total_ScrollView_01.json");
    showTeams(*page, match, "AtlasLabel_A_Score", "AtlasLabel_B_Score");
    for (const int team : {0, 1})
        for (const TeamRow& row : teamRows) {
            const int count = total(match, team, row.count);
            TeamBar bar(*page, team, row.bar);
            // The number in the layout serves as the full length unless the count exceeds it, and
            // has to be read before show overwrites it. With 40 in the layout, 30 fills three
            // quarters and 50 the whole bar.
            bar.show(count, std::max<double>(count, bar.layoutNumber()),
                row.tried ? text::format("%d/%d", {count, total(match, team, row.tried)})
                          : std::to_string(count));
        }
    return page;
}

std::shared_ptr<Widget> duel(const MatchOutcome& match, int slot)
{
    auto page = layouts::get("Game_Report_Total_ScrollView_02.json");
    showStarter(page->get<Widget>("Player_01"), match, 0, slot);
    showStarter(page->get<Widget>("Player_02"), match, 1, slot);
    int line = 0;
    for (const DuelRow& row : duelRows)
        compare(page->get<Widget>(text::format("Progress_%02d", {++line})), row, match.scoreOf(0, slot),
            match.scoreOf(1, slot));
    return page;
}

std::shared_ptr<Widget> players(const MatchOutcome& match, int team)
{
    auto page = layouts::get("Game_Report_Total_ScrollView_03.json");
    page->get<Widget>("Title").setText(match.isUsers(team) ? "本方阵容" : "对方阵容");
    int row = 0;
    for (const int slot : takenSlots(match, team))
        page->get<Widget>(text::format("Name_%02d", {++row})).setText(nameOf(match.player(team, slot)));
    auto& view = page->get<Widget>("ScrollView");
    for (std::size_t first = 0; first < std::size(columns); first += cells.size()) {
        const auto part = columnsFrom(first, match, team);
        // The division gives the part's index, so the parts lie at 0 and 632.
        part->setPosition(partWidth * double(first / cells.size()), 0);
        view.add(part);
    }
    return page;
}

void turnColumns(const Widget& players)
{
    const auto& parts = players.get<Widget>("ScrollView").children();
    // The first part's place tells which part is seen: from 0 the two go left to -632 and 0, and
    // from below 0 they go back. The view must have at least one part.
    const double way = parts.front()->position().x < 0 ? partWidth : -partWidth;
    for (const auto& part : parts)
        part->setPosition(part->position() + Vec2{way, 0});
}

}
