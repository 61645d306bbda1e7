// The achievements. Each has several stages, which are reached and paid one after the other.
#include <string>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/deeds.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int lastWesternClub = 15;

// For each achievement's id the number of stages paid so far, which is also the number of the last
// one paid.
Value paid(const User& user)
{
    return begun(user["task"], "achievements_paid", Value::record());
}

bool takesPart(const Value& achievement)
{
    return achievement["Used"].at(1).number() > 0;
}

// Counts on from the stages already paid, so these stay reached even if a goal no longer holds,
// and stops at the first goal that isn't met. With 2 paid, goals 3 and 4 met and 5 not, cur_idx is
// 4 and cur_award_idx 2. The value is always measured by the first goal.
Value told(const User& user, const Value& id, const Value& achievement)
{
    const Value goals = achievement["Conditions"];
    int reached = paid(user)[id].integer();
    while (reached < int(goals.size()) && Goal(goals.at(std::size_t(reached) + 1)).isReached(user))
        ++reached;
    return {{"task_id", id.number()}, {"status", "TaskStatusDoing"}, {"cur_idx", reached},
        {"cur_award_idx", paid(user)[id].integer()}, {"value", Goal(goals.at(1)).progress(user)}};
}

Value showAchievements(const User& user, const Value&)
{
    const Value all = Value::list();
    int finished = 0;
    for (const auto& [id, achievement] : table("achievement").fields())
        if (takesPart(achievement)) {
            all.push(told(user, id, achievement));
            // Adds up stages, not whole achievements. The entry just pushed is the last, at place
            // size().
            finished += all.at(all.size())["cur_idx"].integer();
        }
    return {{"finish_num", finished}, {"achievement_vec", all}};
}

// Some stages have another thing for each conference.
Value rewardsOf(const User& user, const Value& achievement, std::size_t stage)
{
    const Value rewards = Value::list();
    for (const auto& [column, id] : {std::pair("gold", id::gold), std::pair("diamond", id::diamonds)})
        if (const int amount = achievement[column].at(stage).integer(); amount > 0)
            rewards.push({{"res_id", id}, {"res_val", amount}});
    const bool isWestern = user.info()["jrv_team_id"].integer() <= lastWesternClub;
    // The conference's own column goes first; the common one counts only where that is empty.
    std::string thing = achievement[isWestern ? "west_item" : "east_item"].at(stage).text();
    if (thing.empty())
        thing = achievement["item"].at(stage).text();
    // A thing is written as id and amount, so "1001,5" would become 5 of 1001. Text in another
    // form adds nothing.
    if (const auto parts = text::split(std::string_view(thing), ","); parts.size() == 2)
        rewards.push({{"res_id", Value(parts[0]).number()}, {"res_val", Value(parts[1]).number()}});
    return rewards;
}

// Pays one stage for each request, the lowest unpaid one: with 2 paid and 4 reached it is stage 3,
// and stage 4 needs another request.
Value payStage(const User& user, const Value& request)
{
    const Value id = request["task_id"], achievement = require(table("achievement")[id], Refusal::noSuchTask);
    user.needsUnlocked(unlock_ids::achievements);
    const Value before = told(user, id, achievement);
    require(takesPart(achievement) && before["cur_award_idx"].number() < before["cur_idx"].number(),
        Refusal::achievementIsNotReached);
    const int stage = before["cur_award_idx"].integer() + 1;
    // Must be written before the second told(), which reads it to show the client the new state.
    paid(user).set(id.text(), stage);
    const Value items = user.give(rewardsOf(user, achievement, std::size_t(stage)));
    return {{"items", items}, {"task_info", told(user, id, achievement)}};
}

const Handlers handlers{
    {"task.AchievementInfoReq", showAchievements},
    {"task.GetAchievementRewardReq", payStage},
};

// Counts stages reached but not yet paid, so 4 reached and 2 paid add 2. While the achievements
// are locked it says 0, since payStage would refuse.
const News news{[](const User& user, const Value& summary) {
    int waiting = 0;
    for (const Value& achievement : showAchievements(user, {})["achievement_vec"])
        waiting += achievement["cur_idx"].integer() - achievement["cur_award_idx"].integer();
    const bool canSee = user.hasUnlocked(unlock_ids::achievements);
    summary.set("new_achievement_finish", canSee ? waiting : 0);
}};

}

}
