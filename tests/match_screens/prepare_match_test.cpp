// How the teams of a match are described, with tables and replies small enough to tell every number.
#include "match_screens/opening/prepare_match.h"

#include "core/codecs.h"
#include "core/json.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/device/game_config.h"
#include "foundation/support.h"
#include "foundation/user/kept.h"

using match_screens::prepareMatch;
using testing::HasSubstr;

namespace {

// When the text is no JSON, the test is marked as failed with the parser's message and an empty
// Value goes on in its place, so the lines after it still run.
Value parsed(std::string_view text)
{
    const json::Parsed parsed = json::parse(text);
    EXPECT_TRUE(parsed.value) << parsed.error;
    return parsed.value.value_or(Value());
}

// Fills a few tables by hand and puts the server's replies where prepareMatch looks for them.
// Lists in a Value count from 1: in a description, at(1) is the user's team and at(2) the
// opponents'.
class PrepareMatchTest : public GameTest {
protected:
    PrepareMatchTest()
    {
        using namespace global_data;
        state = {}; // another test may have loaded the game's own
        // Twelve players share the same numbers, so a difference between two of them comes from
        // their place or from what the server has told, not from this table.
        const Value players = Value::record();
        for (int id = 1; id <= 12; ++id) // of whom only a few numbers are looked at
            players.set(
                id, parsed(R"({"rank_id": 4, "dunk": 105, "steal": 80, "pos_1": 2, "pos_2": 0, "club_id": 7,
                "skillid_1": 1001, "skillid_2": 0, "skillid_3": 1003})"));
        set(DATA::player_data, players);
        set(DATA::club,
            parsed(R"({"7": {"CLUB": "七队", "Icon_id": "107", "Num": [1,2,3,4,5,6,0,8,9,10,11,12],
            "SKILL_ID": [0,500002,0,0,0,0,0,500008]}})"));
        set(DATA::initial, parsed(R"({"INIT_PLAYER_HP": {"value": 200}})"));
        // The coefficient is a percentage, and the product is cut to a whole number: a dunk of 105
        // becomes 52 with 50, 34 with the 33 of the elite row and 210 with 200.
        const Value stage = parsed(R"({"coefficient": 50, "PassiveLV": 3, "SkillLV": 2, "A_Tactics": 101,
            "D_Tactics": 201, "TacticsLV": 4})");
        // A copy, because setting the coefficient on the same record would change the league's
        // stage too.
        const Value elite = stage.copy();
        elite.set("coefficient", 33);
        set(DATA::jrv_stage, {{"11", stage}});
        set(DATA::elite_stage, {{"3000", elite}});
        set(DATA::week_match, parsed(R"({"4001": {"coefficient": 200, "PassiveLV": 9, "passivelv": 5}})"));
        set(DATA::east_west, {{"2001", stage}});
        set(DATA::allstar, parsed(R"({"2001": {"ps": "东部", "id_01": 8, "id_02": 2, "id_03": 3, "id_04": 4,
            "id_05": 5}})"));
        set(DATA::sanguo_stage, parsed(R"({"1001": {"NAME": "北平", "court_id": 3}})"));
        set(DATA::sanguo_stage_config, {{"180", stage}, {"5", elite}});
        set(DATA::sanguo_stronghold, {{"62", stage}});
        set(DATA::equip, parsed(R"({"350001": {"dunk": 8, "steal": -3, "value": 2, "act_value": 10}})"));
        set(DATA::mvp_buff, parsed(R"({"4": {"dunk": 12}})"));
        cUserData::user().user_name = "经理";
        cUserData::user().jrv_team_id = 99;
        SceneManager::keepData("SanGuoStageMapRes",
            parsed(R"({"stage_info_vec": [{"stage_id": 1001, "stage_difficult": 61}]})"));
    }
    // Tables and switch are global. Without this, a test that sets NO_VERIFY_PVE to false would
    // change what the next one gets.
    void TearDown() override
    {
        global_data::state = {};
        game_config::NO_VERIFY_PVE = true;
        GameTest::TearDown();
    }

    static void set(std::size_t table, const Value& rows) { global_data::state.fields[table] = rows; }

    // What the server says in the reply with which the mode's match begins.
    static void serverSays(std::string_view reply, std::string_view teams)
    {
        // The teams travel as deflated text, and the reply is kept under a name that differs by
        // mode. Under the wrong name prepareMatch doesn't find them, as the ladder shows below.
        SceneManager::keepData(reply, {{"data", {{"prepare_data", codecs::deflate(teams)}}}});
    }
    static void serverSaysAnything()
    {
        // Two teams, the first of them empty, are enough for tests that look at the submitted
        // text. The all-stars' reply is left out, so their match is played as the client describes
        // it.
        for (const char* const mode : {"pve.JRV", "pve.SanGuo", "pve.VipTrain", "pve.BackToBack", "wematch."})
            serverSays(std::string(mode) + "BattleBeginRes", "[[],{\"name\":\"x\"}]");
    }

    static Value submitted(const Value& entry) { return parsed(prepareMatch(entry).submitted); }

    // The user's own five players, with what the server has told of them.
    static void signPlayers()
    {
        // The sixth place is empty and the seventh holds player 6, which shows that places are
        // kept. The four tactics end up as two sets, with ids and levels by turns.
        SceneManager::keepData("TeamInfoRes", parsed(R"({"team_info_vec": [{"team_type": "kTeamAttack",
            "role_info_vec": [{"role_template_id": 1}, {"role_template_id": 2}, {"role_template_id": 3},
                {"role_template_id": 4}, {"role_template_id": 5}, {"role_template_id": 0}, {"role_template_id": 6}],
            "tactics_info_vec": [{"tactics_id": 102, "level": 3}, {"tactics_id": 202, "level": 2},
                {"tactics_id": 103, "level": 1}, {"tactics_id": 203, "level": 5}],
            "coach_skill_info": {"skill_template_id": 514011, "level": 2}}]})"));
        const Value roles = Value::list();
        // A dunk of 200 plus the id tells the user's own numbers from the table's 105, and an
        // energy of 150 stays below the maximum of 200.
        for (int id = 1; id <= 6; ++id)
            roles.push({{"role_template_id", id}, {"dunk", 200 + id}, {"energy", 150}});
        roles.at(1).set("equipped_info_vec",
            parsed(
                R"([{"equip_template_id": 350001, "level": 10}, {"equip_template_id": 350001, "level": 1}])"));
        // Three players with three outcomes: 500060 is used, 500061 is left out although it has a
        // level, and 500001 is missing from SkillInfoRes. The level comes from that reply, not
        // from the role.
        roles.at(1).set("baskball_skill_vec", parsed(R"([{"skill_template_id": 500060}])"));
        roles.at(1).set("passive_skill_vec", parsed(R"([{"skill_template_id": 1002, "level": 7}])"));
        roles.at(2).set("baskball_skill_vec", parsed(R"([{"skill_template_id": 500061}])"));
        roles.at(3).set("baskball_skill_vec", parsed(R"([{"skill_template_id": 500001}])"));
        kept::takeRoles(roles);
        SceneManager::keepData(
            "SkillInfoRes", parsed(R"({"skill_info_vec": [{"skill_template_id": 500060, "level": 4},
            {"skill_template_id": 500061, "level": 4}]})"));
    }
};

// The stage is text here and a number elsewhere; both find their row.
const Value league{{"match", 1}, {"stage", "11"}, {"club_id", 7}};

}

TEST_F(PrepareMatchTest, EveryModeHasItsOpponents)
{
    serverSaysAnything();
    // The all-stars' match can't be described without the user's lineup, even though only the
    // opponents are compared here.
    signPlayers();
    const struct {
        const char* what;
        Value entry;
        const char *name, *first, *tactics; // of the opponents; the first of them without what all have
        // The weekly trial takes passivelv 5 and not PassiveLV 9, and without tactics in its row
        // it falls back to 300 and 301 at level 1. The VIP trial names no stage, so the dunk stays
        // 105 and the passive skills carry no level. The 0 of skillid_2 is dropped, so 1003
        // follows 1001.
        int team, players;
    } cases[]{
        {"league", league, "七队",
            R"({"dunk":52,"energy":200,"passiveSkills":[[1001,3],[1003,3]],"activeSkill":[]})",
            "[101,4,201,4]", 7, 10},
        {"elite", {{"match", 1}, {"stage", 3000}, {"club_id", "7"}}, "七队",
            R"({"dunk":34,"energy":200,"passiveSkills":[[1001,3],[1003,3]],"activeSkill":[]})",
            "[101,4,201,4]", 7, 10},
        {"weekly trial", {{"match", 7}, {"stage", 4001}, {"club_id", 7}}, "七队",
            R"({"dunk":210,"energy":200,"passiveSkills":[[1001,5],[1003,5]],"activeSkill":[]})",
            "[300,1,301,1]", 7, 10},
        {"VIP trial", {{"match", 11}, {"club_id", 7}}, "七队",
            R"({"dunk":105,"energy":200,"passiveSkills":[[1001],[1003]],"activeSkill":[]})", "[300,1,301,1]",
            7, 10},
        {"all-stars", {{"match", 4}, {"stage", 2001}}, "东部",
            R"({"dunk":52,"energy":10000,"passiveSkills":[[1001,3],[1003,3]],"activeSkill":[500002,2]})",
            "[101,4,201,4]", 1, 5},
        {"city", {{"match", 2}, {"stage", "1001"}, {"club_id", 7}, {"select_general_index", 3}}, "北平",
            R"({"dunk":52,"energy":10000,"passiveSkills":[[1001,3],[1003,3]],"activeSkill":[]})",
            "[101,4,201,4]", 7, 10},
        {"stronghold", {{"match", 2}, {"stage", "10011005"}, {"club_id", 7}}, "不知名据点",
            R"({"dunk":52,"energy":10000,"passiveSkills":[[1001,3],[1003,3]],"activeSkill":[]})",
            "[101,4,201,4]", 7, 10},
    };
    for (const auto& [what, entry, name, first, tactics, team, players] : cases) {
        SCOPED_TRACE(what);
        const Value other = submitted(entry).at(2), player = other["players"].at(1);
        EXPECT_EQ(other["name"], Value(name));
        EXPECT_EQ(other["team_id"], Value(team));
        EXPECT_EQ(int(other["players"].size()), players) << "ten places, and one of them empty";
        EXPECT_EQ(json::write({{"dunk", player["dunk"]}, {"energy", player["energy"]},
                      {"passiveSkills", player["passiveSkills"]}, {"activeSkill", player["activeSkill"]}}),
            first);
        // A team brings two sets of tactics, but the stage's row names one, which is therefore
        // expected twice.
        EXPECT_EQ(json::write(other["tactics"]), "[" + std::string(tactics) + "," + tactics + "]");
        EXPECT_EQ(player["energy"], player["max_energy"]);
    }
    // Skills belong to places in the club: 500002 to the second and 500008 to the eighth, both at
    // the stage's SkillLV of 2. The 0 in the seventh place of Num stays an empty place, so the
    // eighth player keeps his skill.
    const Value clubPlayers = submitted(league).at(2)["players"];
    EXPECT_EQ(json::write(clubPlayers.at(2)["activeSkill"]), "[500002,2]");
    EXPECT_EQ(json::write(clubPlayers.at(7)), R"({"player_id":0,"energy":0})") << "nobody moves up";
    EXPECT_EQ(json::write(clubPlayers.at(8)["activeSkill"]), "[500008,2]");
    // A city's pitch is the court_id of its row; the stronghold has no row there and gets 10.
    EXPECT_EQ(prepareMatch({{"match", 2}, {"stage", "1001"}, {"club_id", 7}}).sanguoPitch, 3);
    EXPECT_EQ(prepareMatch({{"match", 2}, {"stage", "10011005"}, {"club_id", 7}}).sanguoPitch, 10);
    // This goes before the difficulty of 61 in SanGuoStageMapRes. Difficulty 2 with the second
    // general leads to row 5 of the config, whose 33 percent turn 105 into 34.
    SceneManager::keepData(sanguo_stages::revealed, parsed(R"([{"stage_id": 1001, "stage_difficult": 2}])"));
    const Value city
        = submitted({{"match", 2}, {"stage", "1001"}, {"club_id", 7}, {"select_general_index", 2}});
    EXPECT_EQ(city.at(2)["players"].at(1)["dunk"], Value(34)) << "as the map shows it";
}

TEST_F(PrepareMatchTest, TheUsersTeamIsToldOnlyWhereItMatters)
{
    serverSaysAnything();
    signPlayers();
    SceneManager::keepData("user.GetEastWestMvpInfoRes", parsed(R"({"east_monthly_mvp": {"mvp_id": 2}})"));
    for (const int id : {100250, 100134})
        global_data::player_data.set(id, global_data::player_data[1]);
    const Value stand_in = submitted(league).at(1);
    EXPECT_EQ(stand_in["name"], Value("经理"));
    EXPECT_EQ(stand_in["team_id"], Value(10));
    EXPECT_EQ(json::write(stand_in["players"].at(1)),
        R"({"player_id":100250,"rank_id":4,"equip_plus":[],"pos_property":4,"dunk":105,"steal":80})");
    EXPECT_EQ(json::write(stand_in["tactics"]), "[[101,4,201,4],[101,4,201,4]]") << "the stage's";

    // prepareMatch reads the switch at the call, so the same entry now gives the user's own team.
    game_config::NO_VERIFY_PVE = false;
    const Value own = submitted(league).at(1), players = own["players"];
    EXPECT_EQ(players.size(), 7u);
    EXPECT_EQ(players.at(6)["player_id"], Value(0)) << "the empty place of the bench's centre";
    EXPECT_EQ(players.at(7)["player_id"], Value(6));
    EXPECT_EQ(json::write(own["tactics"]), "[[102,3,202,2],[103,1,203,5]]");
    EXPECT_EQ(json::write(own["junshiSkill"]), "[514011,2]");
    EXPECT_EQ(players.at(1)["dunk"], Value(201));
    // The piece at level 10 gives 8 + 10 * 2 + 10, the one at level 1 gives 8 + 1 * 2, together
    // 48. The act_value counts for the first and not for the second.
    EXPECT_EQ(players.at(1)["equip_plus"]["dunk"], Value(8 + 20 + 10 + 8 + 2));
    // Twice -3, without anything for the levels.
    EXPECT_EQ(players.at(1)["equip_plus"]["steal"], Value(-6)) << "strengthening makes nothing worse";
    EXPECT_EQ(json::write(players.at(1)["passiveSkills"]), "[[1002,7]]");
    EXPECT_EQ(json::write(players.at(1)["activeSkill"]), "[500060,4]");
    EXPECT_EQ(json::write(players.at(2)["activeSkill"]), "[]") << "not for matches";
    EXPECT_EQ(json::write(players.at(3)["activeSkill"]), "[]") << "not among his skills";
    EXPECT_EQ(players.at(2)["equip_plus"].size(), 10u) << "a badge brings all of them";
    // All of it comes from mvp_buff, since player 2 wears no equipment.
    EXPECT_EQ(players.at(2)["equip_plus"]["dunk"], Value(12));
    EXPECT_EQ(players.at(3)["energy"], Value(150));
    EXPECT_EQ(players.at(3)["max_energy"], Value(200));
}

// The server's teams are what is simulated. In a league match the opponents get the name and team
// id that the client knows, while the ladder's keep the server's.
TEST_F(PrepareMatchTest, WhatTheServerSaysIsPlayed)
{
    // The null has to survive being read and written again, and numbers come out with 14
    // significant digits.
    constexpr std::string_view teams
        = R"([{"name":"a","activeSkill":[null,3],"x":0.12345678901234567},{"name":"b","team_id":5}])";
    serverSays("pve.JRVBattleBeginRes", teams);
    const auto match = prepareMatch(league);
    EXPECT_EQ(match.simulated,
        R"([{"name":"a","activeSkill":[null,3],"x":0.12345678901235},{"name":"七队","team_id":7}])");

    // With these rows in place, the exception below comes from the missing reply: the same entry
    // works as soon as that is there.
    for (const int id : {100007, 100060, 100136, 100070, 100357})
        global_data::player_data.set(id, global_data::player_data[1]);
    const Value ladder{{"match", 8}, {"stage", 1}, {"club_id", 7}};
    EXPECT_THROW(prepareMatch(ladder), std::runtime_error) << "with the league's reply";
    serverSays("pve.BackToBackBattleBeginRes", teams);
    EXPECT_THAT(prepareMatch(ladder).simulated, HasSubstr(R"({"name":"b","team_id":5})"));

    // The all-stars' server may leave it to the client.
    signPlayers();
    const Value allStars{{"match", 4}, {"stage", 2001}};
    // Without a reply the described teams are also the played ones, so the user's team is
    // described in full, with his dunk of 201, although this test hasn't set NO_VERIFY_PVE to
    // false.
    const auto described = prepareMatch(allStars);
    EXPECT_EQ(described.simulated, described.submitted);
    EXPECT_EQ(parsed(described.simulated).at(1)["players"].at(1)["dunk"], Value(201));
    serverSays("pve.AllStarBattleBeginRes", teams);
    EXPECT_THAT(prepareMatch(allStars).simulated, HasSubstr(R"({"name":"东部","team_id":1})"));
}

// Needs no stage, club or reply: the teams are built in, and what is simulated is also what is
// submitted.
TEST_F(PrepareMatchTest, TheTutorialsTeamsAreFixed)
{
    for (const int id : {100013, 100060, 100229, 100461, 100089, 100417, 100134, 100168, 100178, 100354})
        global_data::player_data.set(id, global_data::player_data[1]);
    const auto match = prepareMatch({{"match", 6}});
    EXPECT_EQ(match.simulated, match.submitted);
    const Value teams = parsed(match.simulated);
    EXPECT_EQ(teams.at(1)["name"], Value("紫貂"));
    // This skill has no id; null holds its place, so that the level stays second.
    EXPECT_EQ(json::write(teams.at(1)["players"].at(5)["activeSkill"]), "[null,3]");
    EXPECT_EQ(json::write(teams.at(2)["players"].at(1)["activeSkill"]), "[500049,3]");
    EXPECT_FALSE(teams.at(2)["players"].at(1).has("passiveSkills"));
}

TEST_F(PrepareMatchTest, WithoutPlayersThereIsNoMatch)
{
    // With the replies there, the first two entries fail for their stage and their club, not for
    // want of the server's teams.
    serverSaysAnything();
    const Value cases[]{
        {{"match", 1}, {"stage", 12}, {"club_id", 7}}, // no such stage
        {{"match", 1}, {"stage", 11}, {"club_id", 8}}, // no such club
        {{"match", 3}},                                // decided by the server
        {{"match", 4}, {"stage", 2001}},               // the user's lineup is unknown
    };
    for (const Value& entry : cases)
        EXPECT_THROW(prepareMatch(entry), std::runtime_error) << json::write(entry);
    // Now the entry is sound and the reply isn't: first it holds a single team, then text that
    // can't be inflated.
    serverSays("pve.JRVBattleBeginRes", R"([{"name":"a"}])");
    EXPECT_THROW(prepareMatch(league), std::runtime_error) << "one team";
    SceneManager::keepData("pve.JRVBattleBeginRes", {{"data", {{"prepare_data", "damaged"}}}});
    EXPECT_THROW(prepareMatch(league), std::runtime_error);
    global_data::all_club_data["7"]["Num"].setAt(5, 0);
    EXPECT_THROW(prepareMatch(league), std::runtime_error) << "a starter is missing";
}
