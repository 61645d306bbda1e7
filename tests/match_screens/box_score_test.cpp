// The box score of small matches, turn by turn.
#include "match_screens/box_score.h"

#include "core/json.h"
#include "match/simulation/report_text.h"
#include "match/simulation/support_match.h"

using match_screens::analysis;
using match_screens::PlayerScore;

namespace {

// Text that can't be parsed gives an empty Value here and no exception.
Value parsed(std::string_view text)
{
    return json::parse(text).value.value_or(Value());
}

// The players of team 1 are 11 to 16, those of team 2 are 21 to 26; the number's last digit is the slot. In
// the first turn team 1 attacks.
simulation::MatchReport report(std::string_view turns)
{
    // Lists count from 1, so at(team) is the list that was just pushed. Slots 1 to 5 start on the
    // court, and slot 6 waits on the bench.
    const Value teams = Value::list();
    for (int team = 1; team <= 2; ++team) {
        teams.push(Value::list());
        for (int slot = 1; slot <= 6; ++slot)
            teams.at(std::size_t(team)).push({{"player_id", team * 10 + slot}});
    }
    // The scores are fixed at 7 and 2 whatever the turns say, so they show that analysis() takes
    // them from the report and doesn't add them up.
    return simulation::readReport({{"report_players", teams}, {"attack_team_index", 1},
        {"scores", Value::list({7, 2})}, {"turns", parsed(turns)}});
}

// The keys are the values that a turn names in runoff. There is no entry 3, which the test for
// assists makes use of.
const Value setPlays = parsed(R"({"1": {"Play_Sequence": "5434"}, "2": {"Play_Sequence": "44"}})");

// Leaves out what is zero and keeps the order of the fields, so an expected text must name its
// numbers in this order, as in "score 2 hit 1 shoot 1 rebound_atk 1".
std::string told(const PlayerScore& player)
{
    const std::pair<const char*, double> fields[]{{"time", player.time}, {"score", player.score},
        {"hit", player.hit}, {"shoot", player.shoot}, {"hit3", player.hit3}, {"shoot3", player.shoot3},
        {"hit_dunk", player.hit_dunk}, {"shoot_dunk", player.shoot_dunk}, {"assists", player.assists},
        {"steal", player.steal}, {"cap", player.cap}, {"rebound_atk", player.rebound_atk},
        {"rebound_def", player.rebound_def}, {"nSkill", player.nSkill}};
    std::string text;
    for (const auto& [name, value] : fields)
        if (value != 0)
            text += std::string(text.empty() ? "" : " ") + name + " " + Value(value).text();
    return text;
}

}

// pos is a slot of the attacking team. fail_rel_pos is a slot of the defenders, except with
// fail_id 3, where an attacker takes the rebound: with 1 that is player 11, who then shoots for
// exp_score2. If he misses too, fail_rel_pos2 names the defender who gets the ball, so 5 is player
// 25. A score below zero marks a dunk, and -2 brings 2 points. A slot that doesn't exist, such as
// 9, gives nobody a steal.
TEST(BoxScore, CountsWhatEachTurnBrought)
{
    const struct {
        const char* turn;                   // without its number, which is 1
        std::map<int, std::string> players; // who did more than being there
    } cases[]{
        {R"("pos": 2, "fail_id": 0, "score": 3, "exp_score": 3)", {{12, "score 3 hit3 1 shoot3 1"}}},
        {R"("pos": 2, "fail_id": 0, "score": -2, "exp_score": -2)",
            {{12, "score 2 hit_dunk 1 shoot_dunk 1"}}},
        {R"("pos": 2, "fail_id": 1, "fail_rel_pos": 4, "exp_score": 2)", {{24, "steal 1"}}},
        {R"("pos": 2, "fail_id": 2, "fail_rel_pos": 2, "exp_score": 3)", {{12, "shoot3 1"}, {22, "cap 1"}}},
        {R"("pos": 2, "fail_id": 4, "fail_rel_pos": 1, "exp_score": 2)",
            {{12, "shoot 1"}, {21, "rebound_def 1"}}},
        {R"("pos": 2, "fail_id": 3, "fail_rel_pos": 1, "exp_score": 3, "exp_score2": 2, "score": 2)",
            {{12, "shoot3 1"}, {11, "score 2 hit 1 shoot 1 rebound_atk 1"}}},
        {R"("pos": 2, "fail_id": 3, "fail_rel_pos": 1, "exp_score": 3, "exp_score2": 2, "score": 0,
            "fail_rel_pos2": 5)",
            {{12, "shoot3 1"}, {11, "shoot 1 rebound_atk 1"}, {25, "rebound_def 1"}}},
        {R"("pos": 2, "fail_id": 1, "fail_rel_pos": 9, "activeSkill_triggered": [[{"pos": 3}], [{"pos": 1}]])",
            {{13, "nSkill 1"}, {21, "nSkill 1"}}},
    };
    for (const auto& [turn, players] : cases) {
        SCOPED_TRACE(turn);
        // The turn's number is put in front here. Number 1 is odd, which makes team 1 the
        // attackers.
        const auto score = analysis(report("[{\"turn_cnt\": 1, " + std::string(turn) + "}]"), setPlays);
        for (const auto& team : score.personal_datas)
            for (const auto& [id, player] : team) {
                const auto did = players.find(id);
                // A turn lasts 0.4 minutes, or 24 seconds, and counts for the five on the court.
                // Slot 6 gets no time, so nothing at all is told of him.
                const std::string wasThere = id % 10 <= 5 ? "time 0.4" : "";
                EXPECT_EQ(told(player), did == players.end() ? wasThere : wasThere + " " + did->second) << id;
            }
    }
}

TEST(BoxScore, AssistsComeFromTheSetPlay)
{
    std::string turns;
    // Player 12 scores in turns 1, 3, 5, 7 and 9 from set play 1. Five baskets times 0.7 are 3.5,
    // and 13 is credited with 3 assists.
    for (int turn = 1; turn <= 9; turn += 2) // team 1 attacks in these
        turns += R"({"turn_cnt": )" + std::to_string(turn)
            + R"(, "pos": 2, "fail_id": 0, "score": 2, "exp_score": 2, "runoff": 1},)";
    // These two turns have neither fail_id nor exp_score and still count as ordinary hits, which
    // makes 5 + 2 = 7. Set play 3 has no entry in the table and must do no harm.
    const auto five = analysis(report("[" + turns + R"({"turn_cnt": 11, "pos": 2, "runoff": 2, "score": 2},
        {"turn_cnt": 13, "pos": 2, "runoff": 3, "score": 2}])"),
        setPlays);
    EXPECT_EQ(five.personal_datas[0].at(13).assists, 3) << "seven of ten count";
    EXPECT_EQ(five.personal_datas[0].at(12).assists, 0) << "nobody passes to himself";
    EXPECT_EQ(five.personal_datas[0].at(12).hit, 7);
}

TEST(BoxScore, SubstitutesTakeOverAfterTheTurn)
{
    // The pairs swap slots one after the other. After [1, 6] player 16 is in slot 1 and 11 on the
    // bench; after [2, 6] player 11 is in slot 2 and 12 on the bench. So the three points of the
    // second turn, shot from slot 1, belong to 16.
    const auto score = analysis(report(R"([
        {"turn_cnt": 1, "pos": 1, "fail_id": 0, "score": 2, "exp_score": 2, "subs": [[[1, 6], [2, 6]], []]},
        {"turn_cnt": 3, "pos": 1, "fail_id": 0, "score": 3, "exp_score": 3}])"),
        setPlays);
    const auto& team = score.personal_datas[0];
    EXPECT_EQ(told(team.at(11)), "time 0.8 score 2 hit 1 shoot 1") << "back in slot 2";
    EXPECT_EQ(told(team.at(16)), "time 0.4 score 3 hit3 1 shoot3 1");
    EXPECT_EQ(told(team.at(12)), "time 0.4");
    EXPECT_EQ(score.players[0], (std::vector{11, 12, 13, 14, 15, 16})) << "as it began";
    EXPECT_EQ(score.scores, (std::array{7, 2}));
}

TEST(BoxScore, AddsUpToTheScoreOfAWholeMatch)
{
    const TableSet tables = fixtureTables();
    for (int seed = 1; seed <= 20; ++seed) {
        simulation::Simulation match(bound(tables), fixtureInput(), seed);
        while (match.step(false)) { }
        // The table of set plays is the first of the set, so the match and the box score use the
        // same one.
        const auto score = analysis(match.report(), tables[0]);
        for (std::size_t team = 0; team < 2; ++team) {
            int points = 0;
            double minutes = 0;
            for (const auto& [id, player] : score.personal_datas[team]) {
                points += player.score;
                minutes += player.time;
                // hit leaves out dunks and threes, which have fields of their own, so the three
                // kinds together must give the player's points.
                EXPECT_EQ(player.score, 2 * (player.hit + player.hit_dunk) + 3 * player.hit3);
            }
            EXPECT_EQ(points, match.report().scores[team]);
            // Five players of a team are on the court at any time, so substitutions may move
            // minutes between players but not change their sum of 240.
            EXPECT_DOUBLE_EQ(minutes, 5 * 48);
        }
    }
}
