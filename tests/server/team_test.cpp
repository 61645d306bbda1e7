// The first club, and the lineups.
#include <algorithm>
#include <set>

#include "server/few_tactics.h"
#include "server/support.h"

namespace {

// Covers the way from a new account to a club, the refreshing of tired players with drinks, and
// the rules a lineup has to keep when it is saved. The login reply leads a new user from naming
// himself to choosing a club and then into the game. Lineups are lists of places, one for each
// starter, and a request may hold only some parts of a team. The long tests change the stored user
// between requests, so their steps depend on each other and can't be reordered.
struct TeamTest : WorldTest { };

// Builds the list of starters in the form a save request has. The order counts, since each place
// belongs to a position, and a player of 0 leaves his place empty.
Value lineup(std::initializer_list<int> players)
{
    const Value places = Value::list();
    for (const int player : players)
        places.push({{"role_template_id", player}});
    return places;
}

}

TEST_F(TeamTest, ANewUserIsNamedAndChoosesAClub)
{
    account = "new";
    EXPECT_EQ(ask("login.LoginGameReq")["result"], Value("kCreatePlayer"));
    EXPECT_EQ(refusal("user.CreatePlayerReq", {{"user_name", ""}}), int(Refusal::nameIsEmpty));
    world.user("1").info().set("user_name", "小王");
    EXPECT_EQ(refusal("user.CreatePlayerReq", {{"user_name", "小王"}}), int(Refusal::nameIsTaken));
    // The name ends with a full-width space, which has to be trimmed before the comparison. Two
    // such spaces alone, as in the next request, are an empty name.
    EXPECT_EQ(refusal("user.CreatePlayerReq", {{"user_name", "小王　"}}), int(Refusal::nameIsTaken));
    EXPECT_EQ(refusal("user.CreatePlayerReq", {{"user_name", "　　"}}), int(Refusal::nameIsEmpty));
    ask("user.CreatePlayerReq", {{"user_name", "小李"}});
    EXPECT_EQ(ask("login.LoginGameReq")["result"], Value("kCreateTeam"));
    // Clubs are numbered from 1 to 30, so this is the first number past the end.
    EXPECT_EQ(refusal("team.CreateTeamReq", {{"team_id", 31}}), int(Refusal::noSuchClub));
    ask("team.CreateTeamReq", {{"team_id", 3}});
    EXPECT_EQ(ask("login.LoginGameReq")["result"], Value("kEnterGame"));
    EXPECT_EQ(refusal("team.CreateTeamReq", {{"team_id", 4}}), int(Refusal::hasClubAlready));
    EXPECT_EQ(world.user("1").info()["jrv_team_id"], Value(11)) << "others keep theirs";
}

TEST_F(TeamTest, EveryClubCanTakeTheFieldAtOnce)
{
    for (int club = 1; club <= 30; ++club) {
        // A user can choose a club only once, so each club gets an account of its own.
        account = "club " + std::to_string(club);
        ask("team.CreateTeamReq", {{"team_id", club}});
        const Value first = table("select_star")[club];
        // Sets, because the table and the lineup may list the same five players in a different
        // order.
        std::set<int> shown, starters;
        for (const char* const position : {"C", "PF", "SF", "SG", "PG"})
            shown.insert(first[position].integer());
        for (const Value& place : user().lineup("kTeamAttack")["role_info_vec"])
            starters.insert(place["role_template_id"].integer());
        EXPECT_EQ(starters, shown);
        for (const char* const card : {"first_player_id1", "first_player_id2", "first_player_id3"})
            EXPECT_TRUE(shown.contains(first[card].integer())) << club;
        const Value skill = ask("skill.SkillInfoReq")["skill_info_vec"].at(1);
        EXPECT_EQ(skill["skill_template_id"], first["first_skill"]);
        // The skill has to be with somebody who plays from the start, or it would be of no use in
        // the first matches.
        EXPECT_TRUE(starters.contains(skill["role_template_id"].integer()))
            << "he can't hand it out himself yet";
        // Saves each lineup just as the server told it. A starting team that broke one of the
        // rules for saving would be refused here.
        for (const Value& team : ask("team.TeamInfoReq")["team_info_vec"])
            EXPECT_EQ(refusal("team.SaveTeamInfoReq", {{"team_info", team}}), 0) << club;
    }
}

TEST_F(TeamTest, OneKeyRefreshesALineupWithAsFewDrinksAsItCan)
{
    // Sets the stock to exact numbers. A negative gift takes drinks away: with 10 in hand and 3
    // wanted, -7 are given.
    const auto owned = [this](int small, int middle, int large) {
        for (const auto& [drink, count] : {std::pair{403001, small}, {403002, middle}, {403003, large}})
            user().give(drink, count - user().count(drink));
    };
    // Brings all starters to full energy and then tires just one, so that the drinks needed depend
    // on his missing points alone.
    const auto tire = [this](double missing) {
        for (const Value& place : user().lineup("kTeamAttack")["role_info_vec"])
            role(place["role_template_id"].integer()).set("energy", setting("INIT_PLAYER_HP"));
        role(100013).set("energy", setting("INIT_PLAYER_HP") - missing);
    };
    user().info().set("vip_level", 0);
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::vipLevelTooLow));
    user().info().set("vip_level", 15);
    for (int missing = 1; missing < setting("INIT_PLAYER_HP"); ++missing) {
        // The round before has drunk from the stock, so it is set anew for each amount.
        owned(3, 2, 9);
        tire(missing);
        double drunk = 0, smallest = 1000;
        for (const Value& cost : ask("team.IncTeamEnergyReq")["item_cost_list"]) {
            const double worth = table("item")[cost["item_template_id"].number()]["PARAMETER"].number();
            drunk += worth * cost["item_count"].number();
            // Kinds that are listed with a count of 0 weren't drunk and mustn't set the smallest
            // worth.
            if (cost["item_count"].number() > 0)
                smallest = std::min(smallest, worth);
        }
        EXPECT_GE(drunk, missing);
        // Without the smallest drink it wouldn't have been enough. If drinks were worth 10 and 20
        // and 25 points were missing, 30 would pass, since 30 - 10 = 20 is below 25; 40 in two
        // large ones would pass too, but 20 + 20 + 10 would not.
        EXPECT_LT(drunk - smallest, missing) << "one drink too many";
        EXPECT_EQ(role(100013)["energy"], Value(setting("INIT_PLAYER_HP")));
    }
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::playerIsFresh));
    // The centre now has no energy at all, but as he is training he is passed over, and the others
    // need nothing.
    tire(setting("INIT_PLAYER_HP"));
    role(100013).set("role_status", "kUpdateTastics");
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::playerIsFresh)) << "the others are";
    role(100173).set("energy", setting("INIT_PLAYER_HP") - 10);
    // One small drink has to do for the 10 points of the other player, so nothing is reserved for
    // the one in training.
    owned(1, 0, 0);
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), 0);
    EXPECT_EQ(role(100173)["energy"], Value(setting("INIT_PLAYER_HP")));
    EXPECT_EQ(role(100013)["energy"], Value(0)) << "he drinks nothing while he trains";
    role(100013).set("role_status", "kNormal");
    // Now the empty player counts again, and a single small drink can't fill him up.
    owned(1, 0, 0);
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::notEnoughItems));
}

TEST_F(TeamTest, ALineupIsSavedInPartsAndByTheRules)
{
    knowFewTactics(user());
    const auto save = [this](const Value& team) {
        return refusal("team.SaveTeamInfoReq", {{"team_info", team}});
    };
    // Each row is a part of a team that breaks one rule, with the refusal it has to meet. Parts
    // that are left out aren't complained about, so the rule in question is the only one at work.
    const struct {
        Value team;
        Refusal code;
    } refused[]{
        {{{"role_info_vec", lineup({100013, 100173, 100008, 0, 100005})}}, Refusal::fewerThanFiveStarters},
        {{{"role_info_vec", lineup({100013, 100173, 100008, 100083, 100005, 100013})}},
            Refusal::playerFieldedTwice},
        {{{"role_info_vec", lineup({100005, 100173, 100008, 100083, 100013})}}, Refusal::wrongPosition},
        {{{"role_info_vec", lineup({100050, 100173, 100008, 100083, 100005})}}, Refusal::playerNotSigned},
        {{{"tactics_info_vec", Value::list({{{"tactics_id", 106}}})}}, Refusal::tacticIsLocked},
        {{{"tactics_info_vec", Value::list({{{"tactics_id", 201}}, {{"tactics_id", 101}}})}},
            Refusal::noTacticChosen},
        {{{"tactics_info_vec", Value::list({{}, {}, {}, {}, {}})}}, Refusal::badRequest},
        {{{"coach_skill_info", {{"skill_template_id", 514101}}}}, Refusal::strategistSkillIsLocked},
        {{{"team_type", "kTeamBackToBack"}}, Refusal::noSuchLineup},
    };
    for (const auto& [team, code] : refused)
        EXPECT_EQ(save(team), int(code)) << int(code);

    // The copy keeps the state from before the save. Without it, the comparison below might look
    // at the same values twice and prove nothing.
    const Value before = ask("team.TeamInfoReq")["team_info_vec"].at(2).copy();
    // An empty list of players means no change, just like the strategist's skill that isn't sent
    // at all. Only the tactics are replaced.
    EXPECT_EQ(save({{"team_type", "kTeamDefend"}, {"role_info_vec", Value::list()},
                  {"tactics_info_vec", Value::list({{{"tactics_id", 103}}, {{"tactics_id", 201}}})}}),
        0);
    const Value after = ask("team.TeamInfoReq")["team_info_vec"].at(2);
    EXPECT_EQ(after["role_info_vec"], before["role_info_vec"]);
    EXPECT_EQ(after["coach_skill_info"], before["coach_skill_info"]);
    // The request held no levels; the server adds those of the tactics he has learnt.
    EXPECT_EQ(json::write(after["tactics_info_vec"]),
        R"([{"tactics_id":103,"level":2},{"tactics_id":201,"level":2}])");

    // The players are the same that were accepted before. Only the cap has dropped, so it is
    // checked at each save and not just for new names.
    user().info().set("salary_cap", 100);
    EXPECT_EQ(save({{"role_info_vec", before["role_info_vec"]}}), int(Refusal::salaryAboveCap));
}
