// The clubs of the asset package play each other: scores have to look like basketball, and the better team
// should mostly win.
#include <algorithm>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/json.h"
#include "match/simulation/attributes.h"
#include "match/simulation/simulation.h"
#include "tables/rows.h"

namespace {

// Builds teams from the asset tables, lets them play whole simulated matches and checks the
// average score and how often the stronger side wins. Clubs reads the rows once, in its
// constructor, and binds those the simulation needs, so that each match shares the same tables. A
// match gets its two teams as JSON and is stepped to its end before its scores are read. Strength
// is added up from the same rows without the simulation, which gives the test a favourite to hold
// the scores against.
const std::string folder = PROJECT_DIR "/assets/tables/";
constexpr int skillLevel = 3;

class Clubs {
public:
    Clubs()
    {
        for (const tables::Table& table : tables::readColumns(folder + "columns.txt"))
            if (const auto text = files::readExact(folder + table.file + ".tsv"))
                rows[table.file] = tables::readRows(table, *text).rows;
        std::array<Value, simulation::tableNames.size()> source;
        for (std::size_t i = 0; i < source.size(); ++i) {
            const std::string_view file = simulation::tableNames[i];
            // The rows are kept under names without an extension, so the last four characters are
            // cut off. The order of source has to stay that of tableNames.
            source[i] = rows[std::string(file.substr(0, file.size() - 4))];
        }
        matchTables = std::make_shared<const simulation::Tables>(simulation::bindTables(source));
    }

    Value team(int club) const
    {
        const Value row = rows.at("club")[club], players = Value::list();
        // Slots count from 1, so the slot equal to the size is still a valid one. No more than ten
        // players are taken.
        for (std::size_t slot = 1; slot <= std::min<std::size_t>(row["Num"].size(), 10); ++slot)
            players.push(player(row["Num"].at(slot), row["SKILL_ID"].at(slot)));
        // Both entries, and both teams, get the same tactics, so that these favour nobody.
        const Value tactics = Value::list({300, 1, 301, 1});
        return {{"team_id", club}, {"name", row["CLUB"]}, {"tactics", Value::list({tactics, tactics})},
            {"players", players}};
    }

    double strength(int club) const
    {
        // A plain sum of seven attributes over the first five slots, 35 numbers in all. Only the
        // ratio between two clubs is used, so the scale doesn't matter.
        double sum = 0;
        const Value row = rows.at("club")[club];
        for (std::size_t slot = 1; slot <= 5; ++slot)
            for (const std::string_view key :
                {"point2", "point3", "dunk", "disturb", "block", "steal", "pass"})
                sum += rows.at("player_data")[row["Num"].at(slot).number()][key].number();
        return sum;
    }

    std::array<int, 2> play(int first, int second, int seed) const
    {
        simulation::Simulation match(
            matchTables, json::write(Value::list({team(first), team(second)})), seed);
        // Each step returns whether there is more to play. The report is read only after the last
        // one.
        while (match.step(false)) { }
        EXPECT_EQ(match.error(), "");
        return match.report().scores;
    }

    std::map<std::string, Value> rows;

private:
    Value player(const Value& id, const Value& skill) const
    {
        const Value card = rows.at("player_data")[id.number()];
        const Value player{{"player_id", id}, {"pos_1", card["pos_1"]}, {"energy", 100}};
        for (std::size_t i = 0; i < simulation::baseAttributeCount; ++i)
            player.set(simulation::attributeNames[i], card[simulation::attributeNames[i]]);
        const Value talents = Value::list();
        // Zero in a column stands for no skill. The list of talents is set even when it stays
        // empty, while activeSkill is left out altogether.
        for (const std::string_view column : {"skillid_1", "skillid_2", "skillid_3"})
            if (card[column].number() > 0)
                talents.push(Value::list({card[column], skillLevel}));
        player.set("passiveSkills", talents);
        if (skill.number() > 0)
            player.set("activeSkill", Value::list({skill, skillLevel}));
        return player;
    }

    std::shared_ptr<const simulation::Tables> matchTables;
};

TEST(MatchBalance, ClubsScoreLikeBasketballTeams)
{
    const Clubs clubs;
    ASSERT_TRUE(clubs.rows.contains("club") && clubs.rows.contains("player_data"));
    constexpr int clubCount = 30;
    double points = 0;
    int matches = 0, clear = 0, expected = 0;
    for (int first = 1; first <= clubCount; ++first)
        for (int second = first + 1; second <= clubCount; second += 3) {
            // Club 1 meets 2, 5, 8 and so on up to 29, which makes 155 matches in all. As no
            // number reaches 100, each pair has a seed of its own: 1 against 2 gets 102.
            const auto [a, b] = clubs.play(first, second, first * 100 + second);
            points += a + b;
            ++matches;
            const double ratio = clubs.strength(first) / clubs.strength(second);
            // Nearly equal clubs have no favourite: a ratio of 1.03 is passed over, 1.10 counts.
            if (ratio > 1.05 || ratio < 1 / 1.05) {
                ++clear;
                expected += (a > b) == (ratio > 1);
            }
        }
    // Points holds both sides of each match, hence the division by 2: 100 to 90 averages 95.
    EXPECT_THAT(points / matches / 2, testing::AllOf(testing::Ge(80), testing::Le(110)));
    EXPECT_GE(expected, clear * 0.7) << clear << " matches had a favourite";
}

}
