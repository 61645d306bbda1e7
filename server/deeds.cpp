/*
 * Tells how far a user is towards the goals of his tasks, and counts the deeds that his records
 * don't show. A goal is a kind and a target: some kinds are read from his records by a function in
 * one table, and the others are counters kept for the day or for good. A request that has been
 * granted goes through countDeeds(), which finds the deeds with that message, raises their
 * counters and tells the user how many missions this has finished. Tasks and activity points are
 * worked out from the same standings whenever they are asked for, so nothing else has to be kept
 * in step.
 */
#include "server/deeds.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <set>

#include "core/text.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/data/unlock_ids.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int firstLasting = 2001; // deeds below are counted by the day
constexpr int arenaRank = 2041;    // the only goal that is better when it is lower
constexpr int goldUnit = 10'000;
constexpr int lastChapter = 20;
constexpr int rankS = 1, rankA = 2, firstLegend = 8; // who is an S, too
constexpr int guanYu = 500'001, zhangFei = 500'002, zhugeLiang = 500'006, liuBei = 500'010; // by their skills

// --- what can be read from his records

template <class Number> int most(const Value& list, Number number)
{
    // Begins at 0, which is therefore the answer for an empty list and the least there can be.
    int most = 0;
    for (const Value& record : list)
        most = std::max(most, int(number(record)));
    return most;
}

template <class Number> int sum(const Value& list, Number number)
{
    int sum = 0;
    for (const Value& record : list)
        sum += int(number(record));
    return sum;
}

Value roles(const User& user)
{
    // A list of its own, so that its size can be taken as the number of roles with at least one
    // star.
    const Value signedRoles = Value::list();
    for (const Value& role : user.list("role", "role_info_vec"))
        if (role["stars"].number() > 0)
            signedRoles.push(role);
    return signedRoles;
}

int rolesUpToRank(const User& user, int rank)
{
    return sum(roles(user), [rank](const Value& role) {
        const int his = table("player_data")[role["role_template_id"]]["rank_id"].integer();
        // Lower ranks are better, and those from 8 on count whatever the limit is. With rankA as
        // the limit, 1, 2 and 8 count and 3 doesn't.
        return his <= rank || his >= firstLegend;
    });
}

Value leagueStages(const User& user, std::string_view list)
{
    return user["pve"]["league"][list];
}

int stars(const Value& stage)
{
    return stage["star_rating"].integer();
}

bool isWon(const Value& stage)
{
    return stars(stage) > 0;
}

// One after the other, up to the first that isn't won as a whole.
int chaptersWon(const User& user)
{
    std::set<int> won;
    for (const Value& stage : leagueStages(user, "normal_stage_info_vec"))
        if (isWon(stage))
            won.insert(stage["stage_id"].integer());
    // Looks for the lowest chapter with a stage that isn't won. If that is chapter 4 the answer is
    // 3, even when stages of chapter 5 are won. With nothing left to win it stays at 21, and the
    // answer is 20.
    int next = lastChapter + 1;
    for (const auto& [id, row] : table("jrv_stage").fields())
        if (!won.contains(Value(id).integer()))
            next = std::min(next, row["StageID"].integer());
    return next - 1;
}

int citiesTaken(const User& user)
{
    return sum(user.list("pve", "sanguo_stages"), [](const Value& stage) {
        // A city has to have exactly as many steps done as it has guardians, while a stronghold
        // further below counts from its first step on.
        return stage["stage_id"].number() < sanguo_stages::firstStronghold
            && stage["stage_progress"].integer() == sanguo_stages::guardians;
    });
}

int strongholdsTaken(const User& user)
{
    return sum(user.list("pve", "sanguo_stages"), [](const Value& stage) {
        return stage["stage_id"].number() >= sanguo_stages::firstStronghold
            && stage["stage_progress"].number() > 0;
    });
}

bool knowsGeneral(const User& user, int skill)
{
    return bool(find(user.list("skill", "skill_info_vec"), "skill_template_id", skill));
}

int mostWorn(const User& user)
{
    std::map<int, int> worn;
    // Pieces with the role 0 are worn by nobody and would otherwise count as one role's outfit.
    for (const Value& piece : user.list("equip", "equip_info_vec"))
        if (const int role = piece["role_template_id"].integer())
            ++worn[role];
    return worn.empty() ? 0 : std::ranges::max(worn | std::views::values);
}

// A kind whose standing can be read at any time. It needs no counter, and so it can fall again
// when the records change.
struct Standing {
    int kind;
    int (*of)(const User& user);
};
// Serves tactics as well as roles, since both keep their level in a field of the same name.
constexpr auto roleLevel = [](const Value& role) { return role["level"].integer(); };
constexpr Standing standings[]{
    {1, chaptersWon},
    {2, [](const User& user) { return int(roles(user).size()); }},
    {3, citiesTaken},
    {4, [](const User& user) { return most(roles(user), roleLevel); }},
    {5, [](const User& user) { return rolesUpToRank(user, rankA); }},
    {6, mostWorn},
    {7, [](const User& user) { return most(user.list("tactics", "tactics_info_vec"), roleLevel); }},
    {8, [](const User& user) { return int(user.info()["guild_id"].number() > 0); }},
    {21, [](const User&) { return 1; }}, // he has logged in
    {22, [](const User& user) { return int(user.info()["vip_valid_end"].number() > user.now()); }},
    {2001, [](const User& user) { return user.info()["level"].integer(); }},
    {2002, teamPower},
    {2004, [](const User& user) { return int(user["task"]["gold_earned"].number() / goldUnit); }},
    {2005, [](const User& user) { return sum(user.list("tactics", "tactics_info_vec"), roleLevel); }},
    {2011, [](const User& user) { return int(roles(user).size()); }},
    {2012, [](const User& user) { return rolesUpToRank(user, rankS); }},
    {2013, [](const User& user) { return most(roles(user), roleLevel); }},
    {2014,
        [](const User& user) {
            return most(roles(user), [](const Value& role) { return role["stars"].integer(); });
        }},
    {2015,
        [](const User& user) {
            return sum(roles(user), [](const Value& role) { return role["practice_list"].size(); });
        }},
    {2016,
        [](const User& user) {
            return sum(roles(user), [](const Value& role) { return role["gp_list"].size(); });
        }},
    {2022, [](const User& user) { return sum(leagueStages(user, "normal_stage_info_vec"), stars); }},
    {2023, [](const User& user) { return sum(leagueStages(user, "elite_stage_info_vec"), isWon); }},
    {2024, [](const User& user) { return int(chaptersWon(user) == lastChapter); }},
    {2031, citiesTaken},
    {2032, strongholdsTaken},
    {2033, [](const User& user) { return int(user.list("skill", "skill_info_vec").size()); }},
    {2034,
        [](const User& user) {
            return int(
                knowsGeneral(user, liuBei) && knowsGeneral(user, guanYu) && knowsGeneral(user, zhangFei));
        }},
    {2035, [](const User& user) { return int(knowsGeneral(user, zhugeLiang)); }},
    {arenaRank,
        [](const User& user) { return user["pvp"]["has_played"] ? user["pvp"]["top_rank"].integer() : 0; }},
};

// --- what has to be counted

struct Granted {
    // References only: a Granted lives for one call of a deed's function, while the request and
    // the reply are still there.
    const User& user;
    const Value &request, &reply;
};

int once(const Granted&)
{
    return 1;
}

bool isElite(const Granted& match)
{
    constexpr int firstElite = 3000;
    return match.user["match"]["stage"].integer() >= firstElite;
}

int won(const Granted& match)
{
    // Puts the rating into a record shaped like a stage, so that isWon() stays the one place that
    // says what a win is.
    return isWon({{"star_rating", match.reply["settlement_info"]["battle_star_rating"]}});
}

int arenaWin(const Granted& match)
{
    return match.reply.has("item_info");
}

int points(const Granted& match)
{
    return match.user["match"]["scores"].at(1).integer();
}

int lead(const Granted& match)
{
    // Negative after a defeat. As its deed keeps the best and a counter starts from 0, a defeat
    // leaves no trace.
    return points(match) - match.user["match"]["scores"].at(2).integer();
}

int bottles(const Granted& drunk)
{
    return sum(drunk.request["item_list"], [](const Value& each) { return each["res_val"].integer(); });
}

// Some days pay twice.
int newSignedDay(const Granted& signedIn)
{
    const Value today = signedIn.user.today();
    // The mark is set in the record of the day, so a second reward on the same day gives 0 and the
    // next day starts without it.
    const bool isNew = !today["sign_counted"];
    today.set("sign_counted", true);
    return isNew;
}

bool buysActionPoints(const Granted& bought)
{
    return bought.request["type"] == Value("kBuyActionPoint");
}

enum class Count { all, best };
// One way to raise a counter. A message may stand in several rows, and all of them apply: the end
// of a JRV battle touches 23, 24, 2021, 2025 and 2026. A kind may have several rows, too, when
// different messages add to the same counter. No kind here may also be among the standings, for
// standing() would read the records and leave the counter unseen.
struct Deed {
    int kind;
    std::string_view message;
    int (*times)(const Granted& what) = once;
    Count count = Count::all;
};
constexpr Deed deeds[]{
    {23, "pve.JRVBattleEndReq", [](const Granted& match) { return int(!isElite(match)); }},
    {24, "pve.JRVBattleEndReq", [](const Granted& match) { return int(isElite(match)); }},
    {25, "pve.SanGuoBattleEndReq"},
    {26, "pve.SweepBattleReq",
        [](const Granted& swept) { return int(swept.reply["settlement_info_vec"].size()); }},
    {27, "pve.AllStarBattleEndReq"},
    {28, "pvp.PVPRankChallengeReq"},
    {30, "role.IncRoleExpReq", bottles},
    {31, "card.DrawCardReq"},
    {31, "limitcard.DrawCardReq"},
    {32, "equip.UpgradeEquipReq"},
    {32, "equip.StrengthenGoldEquipReq"},
    {33, "user.BuyUserAttrReq", [](const Granted& bought) { return int(!buysActionPoints(bought)); }},
    {34, "user.BuyUserAttrReq", [](const Granted& bought) { return int(buysActionPoints(bought)); }},
    {35, "healthcenter.GetGoodsReq"},
    {36, "pvp.PVPRankChallengeReq", arenaWin},
    {37, "shop.BuyItemReq",
        [](const Granted& bought) { return int(bought.request["shop_type"].integer() == 0); }},
    {38, "healthcenter.ChallengeTargetReq"},
    {38, "healthcenter.AvengeReq"},
    {39, "skill.UpgradeSkillReq"},
    {40, "wematch.BattleEndReq"},
    {40, "pve.VipTrainBattleEndReq"},
    {41, "pve.BackToBackBattleEndReq"},
    {2003, "sign.SignReq", newSignedDay},
    {2021, "pve.JRVBattleEndReq", won},
    {2025, "pve.JRVBattleEndReq", lead, Count::best},
    {2026, "pve.JRVBattleEndReq", points, Count::best},
    {2042, "pvp.PVPRankChallengeReq", arenaWin},
    {2043, "pve.BackToBackBattleEndReq",
        [](const Granted& match) { return match.user["pve"]["ladder"]["index"].integer(); }, Count::best},
    {2044, "healthcenter.GodEquipComposeReq"},
    {2045, "association.SponsorAssociationReq"},
};

Value counts(const User& user, int kind)
{
    // Kinds below 2001 live in the record of the day and start from nothing with the next one; the
    // others stay with the user's tasks.
    return begun(kind < firstLasting ? user.today() : user["task"], "deeds", Value::record());
}

int standing(const User& user, int kind)
{
    // Records come first, and a kind that isn't found among the standings is taken for a counter.
    const auto* const read = std::ranges::find(standings, kind, &Standing::kind);
    return read == std::end(standings) ? counts(user, kind)[kind].integer() : read->of(user);
}

// Who asks for a match's end again, since the answer got lost, gets the same one.
bool isRepeated(const User& user, std::string_view message)
{
    if (!message.ends_with("BattleEndReq"))
        return false;
    // Asking leaves the mark behind, so this may be called once for each request. It relies on a
    // new match starting with a record that doesn't have the mark; otherwise its end would not be
    // counted.
    const Value match = user["match"];
    const bool isCounted = match["is_counted"].truth();
    match.set("is_counted", true);
    return isCounted;
}

int missionsFinished(const User& user, int kind, int before)
{
    return sum(table("daily_task"), [&](const Value& mission) {
        const Goal goal(mission["Conditions"]);
        // Finds those that this very deed has finished. With a target of 3, going from 2 to 3
        // counts, and going from 3 to 4 doesn't. The new count has to be stored before, because
        // isReached() reads it again.
        return goal.kind == kind && before < goal.target && goal.isReached(user);
    });
}

bool seesMissions(const User& user)
{
    return user.hasUnlocked(unlock_ids::missions);
}

}

Goal::Goal(const Value& condition)
{
    // "24,3" is kind 24 with the target 3, and a condition without a second number, such as "8",
    // has the target 1.
    const auto numbers = text::split(condition.text(), ",");
    kind = Value(numbers.front()).integer();
    target = numbers.size() > 1 ? Value(numbers[1]).integer() : 1;
}

// A rank counts down, so that it would look like progress where there is none.
int Goal::progress(const User& user) const
{
    return kind == arenaRank ? 0 : standing(user, kind);
}

bool Goal::isReached(const User& user) const
{
    const int reached = standing(user, kind);
    // For a rank, 0 means that he hasn't played yet and must not pass as the best of all. With a
    // target of 100, rank 50 reaches it and rank 101 doesn't.
    return kind == arenaRank ? reached > 0 && reached <= target : reached >= target;
}

Value toldTask(const User& user, const Value& id, const Value& task, bool isPaid)
{
    // A paid task is told as reached whatever the standing says now, since that may have fallen
    // since. The value stops at the target: 7 of 5 is told as 5.
    const Goal goal(task["Conditions"]);
    return {{"task_id", id.number()}, {"status", isPaid ? "TaskStatusClose" : "TaskStatusDoing"},
        {"cur_idx", int(isPaid || goal.isReached(user))}, {"cur_award_idx", int(isPaid)},
        {"value", std::min(goal.progress(user), goal.target)}};
}

int activePoints(const User& user)
{
    return sum(table("vitality"), [&user](const Value& task) {
        // Only the first number of the list is the points. They are added up anew from the goals
        // reached, so those of daily goals go with the day.
        const Value points = text::split(task["item_num"].text(), ",").front();
        return Goal(task["conditions"]).isReached(user) ? points.integer() : 0;
    });
}

void countDeeds(const User& user, std::string_view message, const Value& request, const Value& reply)
{
    int finished = 0;
    const auto isDone = [&](const Deed& deed) { return deed.message == message; };
    // The order matters: a message that no deed is waiting for returns before isRepeated() can
    // mark the match. For the others the mark is set before anything is counted, so a repeated end
    // changes no counter.
    if (std::ranges::none_of(deeds, isDone) || isRepeated(user, message))
        return;
    for (const Deed& deed : deeds) {
        if (!isDone(deed))
            continue;
        const Value all = counts(user, deed.kind);
        const int before = all[deed.kind].integer(), more = deed.times({user, request, reply});
        // From 12, another 9 gives 21 for a sum and leaves 12 for a best. The earlier value was
        // read above because missionsFinished() needs it after the new one is stored.
        all.set(deed.kind, deed.count == Count::best ? std::max(before, more) : before + more);
        finished += missionsFinished(user, deed.kind, before);
    }
    // One message for all deeds of the request, with the number of missions finished. Users who
    // haven't unlocked missions are told nothing, though their deeds have been counted.
    if (finished > 0 && seesMissions(user))
        user.push("notify.GameInfoNotify", {{"new_task_finish", finished}});
}

}
