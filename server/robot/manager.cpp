#include "server/robot/manager.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "core/codecs.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int minutesPerMatch = 3;
constexpr double fresh = 130; // a player's bar is green: from 120 on it is yellow
constexpr int leagueStore = 1201, someGold = 50'000;
constexpr std::size_t places = 10;

double worth(const Value& role)
{
    double sum = 0;
    for (const char* const attribute :
        {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"})
        sum += role[attribute].number();
    return sum;
}

}

Manager::Manager(World& ownWorld, std::string ownAccount)
    : world(ownWorld)
    , account(std::move(ownAccount))
{
}

User Manager::user() const
{
    return world.user(account);
}

Value Manager::ask(const std::string& message, const Value& request)
try {
    const int level = user().info()["level"].integer();
    const Value reply = handle(world, account, message, request);
    mostLevelsAtOnce = std::max(mostLevelsAtOnce, user().info()["level"].integer() - level);
    return reply ? reply : Value::record();
} catch (const Refusal) {
    return {};
}

bool Manager::does(const std::string& message, const Value& request)
{
    return !ask(message, request).isNone();
}

void Manager::foundClub(int club)
{
    ask("user.CreatePlayerReq", {{"user_name", "新人"}});
    ask("team.CreateTeamReq", {{"team_id", club}});
    ask("card.DrawCardReq", {{"draw_card_type", 1}});
    ask("card.DrawCardReq", {{"draw_card_type", 3}});
}

std::vector<Value> Manager::players() const
{
    std::vector<Value> all;
    for (const Value& role : user().list("role", "role_info_vec"))
        if (role["stars"].number() > 0)
            all.push_back(role);
    std::ranges::sort(all, std::greater(), worth);
    return all;
}

std::vector<Value> Manager::lineup() const
{
    std::vector<Value> all;
    for (const Value& place : user().lineup("kTeamAttack")["role_info_vec"])
        if (const int id = place["role_template_id"].integer())
            all.push_back(user().role(id));
    return all;
}

// The server knows who may play where, and what the salary cap allows.
void Manager::fieldBetterPlayers()
{
    for (std::size_t place = 1; place <= places; ++place) {
        const Value fielded = user().lineup("kTeamAttack")["role_info_vec"].copy();
        while (fielded.size() < places)
            fielded.push({{"role_template_id", 0}});
        const int now = fielded.at(place)["role_template_id"].integer();
        for (const Value& better : players()) {
            if (now != 0 && worth(better) <= worth(user().role(now)))
                break;
            fielded.setAt(place, {{"role_template_id", better["role_template_id"]}});
            if (does("team.SaveTeamInfoReq",
                    {{"team_info", {{"team_type", "kTeamAttack"}, {"role_info_vec", fielded}}}}))
                break;
        }
    }
}

void Manager::takeRewards()
{
    for (const Value& mail : user().list("mail", "mail_list").copy())
        does("mail.GetMailAttachReq", {{"mail_id", mail["mail_id"]}});
    for (const auto& [message, missions] :
        {std::pair("task.GetTaskRewardReq", "main_task"), {"task.GetDailyTaskRewardReq", "daily_task"},
            {"task.GetAchievementRewardReq", "achievement"}, {"task.GetRewardTaskRewardReq", "reward_task"}})
        for (const auto& [id, mission] : table(missions).fields())
            while (does(message, {{"task_id", Value(id).number()}})) { }
    const int chapters = int(stages().size()) / 8 + 1;
    for (int chapter = 1; chapter <= chapters; ++chapter)
        for (int chest = 0; chest < 3; ++chest)
            does("pve.GetStarRewardReq",
                {{"chapter_id", chapter}, {"chapter_type", "kJRVNormal"}, {"index", chest}});
    does("sign.SignReq");
    does("activity.GetLevelAwardReq");
    does("healthcenter.GetGoodsReq");
}

void Manager::drink(const Value& player, const std::string& message, const std::array<int, 3>& bottles,
    std::string_view field, double limit)
{
    for (const int bottle : bottles)
        while (user().count(bottle) > 0 && player[field].number() < limit
            && does(message,
                {{"role_id", player["role_template_id"]},
                    {"item_list", Value::list({{{"res_id", bottle}, {"res_val", 1}}})}})) { }
}

void Manager::train(const Value& player)
{
    const Value id = player["role_template_id"];
    const double highest = table("exp")[user().info()["level"]]["player_level"].number();
    drink(player, "role.IncRoleExpReq", id::experienceDrinks, "level", highest);
    drink(player, "role.IncRolePowerReq", id::energyDrinks, "energy", fresh);
    for (const Value& talent : player["passive_skill_vec"].copy())
        does("skill.UpgradePassiveSkillReq",
            {{"role_template_id", id}, {"skill_template_id", talent["skill_template_id"]}});
}

// One after the other: all have use for the same books.
void Manager::giveLessons()
{
    for (const Value& player : lineup()) {
        const Value id = player["role_template_id"];
        const int tier = int(player["practice_list"].size()) / 5 + 1;
        for (int part = 1; part < 5; ++part)
            lessons
                += does("role.PracticeRoleReq", {{"role_template_id", id}, {"apart", part}, {"level", tier}});
        does("role.BreakThroughRoleReq", {{"role_template_id", id}, {"apart", 5}, {"level", tier}});
        if (player["practice_list"].size() < 5)
            return;
    }
}

// In the league store, where they have the first place.
void Manager::buyDrinks()
{
    const Value store{{"shop_type", 0}, {"cell_id", 1}};
    ask("shop.ShopInfoReq", store);
    if (!does("shop.BuyItemReq", store) && user().today()["shop_refreshes_0"].integer() < 2)
        ask("shop.RefreshListReq", store);
}

void Manager::lookAfterClub()
{
    takeRewards();
    if (user().count(id::gold) > someGold)
        does("card.DrawCardReq", {{"draw_card_type", 1}});
    if (user().hasUnlocked(leagueStore))
        buyDrinks();
    fieldBetterPlayers();
    giveLessons();
    for (const Value& player : lineup())
        train(player);
}

// --- matches

Value Manager::stages() const
{
    return user()["pve"]["league"]["normal_stage_info_vec"];
}

bool Manager::plays(const std::string& begin, const Value& what, const std::string& end)
{
    if (!does(begin, what))
        return false;
    const Value match = user()["match"];
    simulation::Simulation played(matchTables(), match["input"].text(), match["seed"].number());
    while (played.step(false)) { }
    const auto [own, other] = played.report().scores;
    last = {own, other};
    Value request{{"battle_report",
        {{"attack_score", own}, {"defend_score", other},
            {"report", codecs::deflate(simulation::writeReport(played.report()))}}}};
    if (what.has("id"))
        request.set("id", what["id"]);
    does(end, request);
    world.clock.advance(minutesPerMatch * 60);
    return true;
}

void Manager::playLeague()
{
    const bool goesBack = lostInRow == 2 && stages().size() > 1;
    plays("pve.JRVBattleBeginReq",
        {{"stage_id", stages().at(stages().size() - std::size_t(goesBack))["stage_id"]}},
        "pve.JRVBattleEndReq");
    lostInRow = last.own > last.other || goesBack ? 0 : lostInRow + 1;
}

// --- the rest of a day

void Manager::recruit()
{
    for (int kind = 1; kind <= 4; ++kind)
        if (kind == 1 || kind == 3 || user().count(kind == 2 ? id::gold : id::tenScoutsTicket) > 0)
            does("card.DrawCardReq", {{"draw_card_type", kind}});
    for (const Value& role : user().list("role", "role_info_vec").copy())
        does("role.UpgradeRoleQualityReq", {{"role_template_id", role["role_template_id"]}});
}

// The best free piece for each place of each player, then gold into what is worn.
void Manager::equip()
{
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (id::equipmentPieces.holds(item["item_template_id"]))
            while (does("equip.ComposeEquipPieceReq", {{"itemplate_id", item["item_template_id"]}})) { }
    const Value pieces = user().list("equip", "equip_info_vec");
    const auto grade
        = [](const Value& piece) { return table("equip")[piece["equip_template_id"]]["grade"].number(); };
    const auto type
        = [](const Value& piece) { return table("equip")[piece["equip_template_id"]]["type_id"].number(); };
    for (const Value& player : lineup())
        for (const Value& piece : pieces.copy()) {
            double worn = 0;
            for (const Value& other : pieces)
                if (other["role_template_id"] == player["role_template_id"] && type(other) == type(piece))
                    worn = grade(other);
            if (piece["role_template_id"].number() == 0 && grade(piece) > worn)
                does("equip.EquipItemReq",
                    {{"equip_id", piece["equip_id"]}, {"role_template_id", player["role_template_id"]}});
        }
    for (const Value& piece : pieces.copy())
        if (piece["role_template_id"].number() > 0 && user().count(id::gold) > someGold)
            does("equip.UpgradeEquipReq", {{"equip_id", piece["equip_id"]}});
}

void Manager::joinGuild()
{
    if (user().info()["guild_id"].number() == 0)
        for (const Value& guild : ask("association.FindAssociationReq")["asso_brief"])
            does("association.ApplyToAssociationReq", {{"association_id", guild["association_id"]}});
    const Value guild = user().info()["guild_id"];
    does("association.SponsorAssociationReq", {{"association_id", guild}, {"sponsor_id", 1}});
    for (int box = 1; box <= 3; ++box)
        does("association.GetSponsorBoxReq", {{"association_id", guild}, {"box_id", box}});
}

void Manager::enjoyDay()
{
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (id::chests.holds(item["item_template_id"]) && item["item_count"].number() > 0)
            does("item.UseItemReq",
                {{"item_id", item["item_template_id"]}, {"item_count", item["item_count"]}});
    for (int day = 0; day < 7; ++day) {
        does("activity.GetConLoginAwardReq", {{"index", day}});
        for (int kind = 1; kind <= 2; ++kind)
            does("opt_open_server.TakeRewardReq", {{"day_index", day + 1}, {"reward_type", kind}});
    }
    for (const auto& [id, task] : table("newserver_operations").fields())
        does("task.GetNewserverRewardReq", {{"task_id", Value(id).number()}});
    recruit();
    equip();
    joinGuild();
    does("activity.ContactSponsorReq");

    const auto newest = [&](std::string_view list) { return user()["pve"]["league"][list]; };
    for (int match = 0; match < 3; ++match)
        if (const Value elite = newest("elite_stage_info_vec"); !elite.empty())
            plays("pve.JRVBattleBeginReq", {{"stage_id", elite.at(elite.size())["stage_id"]}},
                "pve.JRVBattleEndReq");
    for (const Value& city : user().list("pve", "sanguo_stages").copy())
        for (const char* const guardian :
            {"team_configuration1", "team_configuration2", "team_configuration3"})
            plays("pve.SanGuoBattleBeginReq",
                {{"stage_id", city["stage_id"]},
                    {"stage_team_id", table("sanguo_stage")[city["stage_id"]][guardian]}},
                "pve.SanGuoBattleEndReq");
    for (const Value& line : ask("wematch.WEMatchInfoReq")["data_list"])
        while (plays("wematch.BattleBeginReq", {{"id", line["id"]}}, "wematch.BattleEndReq")) { }
    while (plays("pve.VipTrainBattleBeginReq", {{"stage_id", 2}}, "pve.VipTrainBattleEndReq")) { }
    does("pve.StartNewBBFightReq");
    while (plays("pve.BackToBackBattleBeginReq", {}, "pve.BackToBackBattleEndReq")) { }
    for (int match = 0; match < 5; ++match) {
        const Value rivals = ask("pvp.PVPRankMainReq")["rank_info_vec"];
        if (!rivals || !does("pvp.PVPRankChallengeReq", {{"user_id", rivals.at(1)["user_info"]["user_id"]}}))
            break;
        world.clock.advance(std::int64_t(setting("PVP_COOLDOWN")));
    }
}

}
