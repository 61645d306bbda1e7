// A newcomer's first evening, as far as the tables decide it: he plays the league for as long as he has
// action points, and makes of his players what he can. He must neither win everything nor get stuck.
#include <algorithm>

#include "core/codecs.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/support.h"

namespace {

constexpr int minutesPerMatch = 3, stagesInChapter = 8;
constexpr double fresh = 130; // his bar is green: from 120 on it is yellow

struct Evening {
    int club;
    unsigned luck;
};

class FirstEvening : public WorldTest, public testing::WithParamInterface<Evening> {
protected:
    // Whether the server allows it. What a level opens is told when it is reached, so none may be skipped.
    bool does(const std::string& message, const Value& request = {})
    {
        const double level = field("level");
        const bool allowed = refusal(message, request) == 0;
        EXPECT_LE(field("level"), level + 1) << message << json::write(request);
        return allowed;
    }

    void foundClub(int club)
    {
        ask("user.CreatePlayerReq", {{"user_name", "新人"}});
        ask("team.CreateTeamReq", {{"team_id", club}});
        ask("card.DrawCardReq", {{"draw_card_type", 1}});
        ask("card.DrawCardReq", {{"draw_card_type", 3}});
    }

    static double worth(const Value& role)
    {
        double sum = 0;
        for (const char* const attribute :
            {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"})
            sum += role[attribute].number();
        return sum;
    }

    std::vector<Value> players() // the best first
    {
        std::vector<Value> all;
        for (const Value& role : user().list("role", "role_info_vec"))
            if (role["stars"].number() > 0)
                all.push_back(role);
        std::ranges::sort(all, std::greater(), worth);
        return all;
    }

    std::vector<Value> lineup()
    {
        std::vector<Value> all;
        for (const Value& place : user().lineup("kTeamAttack")["role_info_vec"])
            if (const int id = place["role_template_id"].integer())
                all.push_back(role(id));
        return all;
    }

    // The server knows who may play where, and what the salary cap allows.
    void fieldBetterPlayers()
    {
        for (std::size_t place = 1; place <= 10; ++place) {
            const Value places = user().lineup("kTeamAttack")["role_info_vec"].copy();
            while (places.size() < 10)
                places.push({{"role_template_id", 0}});
            const int now = places.at(place)["role_template_id"].integer();
            for (const Value& better : players()) {
                if (now != 0 && worth(better) <= worth(role(now)))
                    break;
                places.setAt(place, {{"role_template_id", better["role_template_id"]}});
                if (does("team.SaveTeamInfoReq",
                        {{"team_info", {{"team_type", "kTeamAttack"}, {"role_info_vec", places}}}}))
                    break;
            }
        }
    }

    void takeRewards()
    {
        for (const Value& mail : user().list("mail", "mail_list").copy())
            does("mail.GetMailAttachReq", {{"mail_id", mail["mail_id"]}});
        for (const auto& [message, missions] :
            {std::pair("task.GetTaskRewardReq", "main_task"), {"task.GetDailyTaskRewardReq", "daily_task"},
                {"task.GetAchievementRewardReq", "achievement"},
                {"task.GetRewardTaskRewardReq", "reward_task"}})
            for (const auto& [id, mission] : table(missions).fields())
                while (does(message, {{"task_id", Value(id).number()}})) { }
        for (int chapter = 1; chapter <= 5; ++chapter)
            for (int chest = 0; chest < 3; ++chest)
                does("pve.GetStarRewardReq",
                    {{"chapter_id", chapter}, {"chapter_type", "kJRVNormal"}, {"index", chest}});
        does("sign.SignReq");
        does("activity.GetLevelAwardReq");
        does("healthcenter.GetGoodsReq");
    }

    void drink(const Value& player, const std::string& message, int smallest, auto isThirsty)
    {
        for (int bottle = smallest; bottle < smallest + 3; ++bottle)
            while (user().count(bottle) > 0 && isThirsty()
                && does(message,
                    {{"role_id", player["role_template_id"]},
                        {"item_list", Value::list({{{"res_id", bottle}, {"res_val", 1}}})}})) { }
    }

    void train(const Value& player)
    {
        const Value id = player["role_template_id"];
        const double highest = table("exp")[field("level")]["player_level"].number();
        drink(player, "role.IncRoleExpReq", 403004, [&] { return player["level"].number() < highest; });
        drink(player, "role.IncRolePowerReq", 403001, [&] { return player["energy"].number() < fresh; });
        for (const Value& talent : player["passive_skill_vec"].copy())
            does("skill.UpgradePassiveSkillReq",
                {{"role_template_id", id}, {"skill_template_id", talent["skill_template_id"]}});
    }

    // One after the other: all have use for the same books.
    void giveLessons()
    {
        for (const Value& player : lineup()) {
            const Value id = player["role_template_id"];
            for (int part = 1; part < 5; ++part)
                lessons += does(
                    "role.PracticeRoleReq", {{"role_template_id", id}, {"apart", part}, {"level", 1}});
            does("role.BreakThroughRoleReq", {{"role_template_id", id}, {"apart", 5}, {"level", 1}});
            if (player["practice_list"].size() < 5)
                return;
        }
    }

    // In the league store, where they have the first place.
    void buyDrinks()
    {
        const Value store{{"shop_type", 0}, {"cell_id", 1}};
        ask("shop.ShopInfoReq", store);
        if (!does("shop.BuyItemReq", store) && user().today()["shop_refreshes_0"].integer() < 2)
            ask("shop.RefreshListReq", store);
    }

    void lookAfterClub()
    {
        takeRewards();
        if (user().count(id::gold) > 50'000)
            does("card.DrawCardReq", {{"draw_card_type", 1}});
        if (field("level") >= table("unlock")[1201]["level"].number())
            buyDrinks();
        fieldBetterPlayers();
        giveLessons();
        for (const Value& player : lineup())
            train(player);
    }

    Value stages() { return user()["pve"]["league"]["normal_stage_info_vec"]; }
    int stagesWon() { return int(stages().size()) - 1; }

    // Who has lost twice plays the stage before once more, for what it brings.
    void playMatch()
    {
        const bool goesBack = lostInRow == 2;
        ask("pve.JRVBattleBeginReq",
            {{"stage_id", stages().at(stages().size() - std::size_t(goesBack))["stage_id"]}});
        const Value match = user()["match"];
        simulation::Simulation played(server::matchTables(), match["input"].text(), match["seed"].number());
        while (played.step(false)) { }
        const auto [own, other] = played.report().scores;
        does("pve.JRVBattleEndReq",
            {{"battle_report",
                {{"attack_score", own}, {"defend_score", other},
                    {"report", codecs::deflate(simulation::writeReport(played.report()))}}}});
        lostInRow = own > other || goesBack ? 0 : lostInRow + 1;
        world.clock.advance(minutesPerMatch * 60);
    }

    int lessons = 0, lostInRow = 0;
};

}

TEST_P(FirstEvening, IsNeitherWonAtOnceNorStuck)
{
    account = "newcomer";
    world.clock.hold({2015, 6, 10, 19});
    world.chance.randomseed(GetParam().luck);
    foundClub(GetParam().club);
    int matches = 0, untilChapter = 0, untilGuilds = 0;
    for (; user().count(id::actionPoints) >= 6; ++matches) {
        lookAfterClub();
        playMatch();
        if (untilChapter == 0 && stagesWon() >= stagesInChapter)
            untilChapter = matches + 1;
        if (untilGuilds == 0 && field("level") >= table("unlock")[1144]["level"].number())
            untilGuilds = matches + 1;
    }
    EXPECT_GT(untilChapter, 0);
    EXPECT_LE(untilChapter, 10);
    EXPECT_GT(untilGuilds, 0);
    EXPECT_LE(untilGuilds, 15);
    EXPECT_GE(stagesWon(), 3 * stagesInChapter);
    EXPECT_LT(stagesWon(), 5 * stagesInChapter) << "what is left for tomorrow?";
    EXPECT_GE(players().size(), 10u);
    EXPECT_GE(lessons, 3) << "a breakthrough takes four";
}

INSTANTIATE_TEST_SUITE_P(Clubs, FirstEvening,
    testing::Values(Evening{1, 1}, Evening{9, 2}, Evening{16, 3}, Evening{25, 4}, Evening{30, 5}),
    [](const auto& evening) { return std::to_string(evening.param.club); });
