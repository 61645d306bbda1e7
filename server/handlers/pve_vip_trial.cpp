// The VIP trials: six clubs, of which each gives one kind of reward, the more the higher the win.
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

// Purchases add to today's tries by taking from those that are used.
Value showTries(const User& user, const Value&)
{
    const Value today = user.today();
    today.set("vip_trials", today["vip_trials"].integer()); // from now on he knows of them
    return {{"free_times", today["vip_trials"]}, {"buy_times", today["vip_trials_bought"].integer()}};
}

Value buyTry(const User& user, const Value&)
{
    const Value today = user.today();
    if (today.has("vip_trials")) {
        user.buyToday("vip_trials_bought", user.vipAllows("extratrail"), "vip_trial_buy");
        today.set("vip_trials", today["vip_trials"].integer() - 1);
    } else // he has new ones since midnight, and only has to hear of them
        today.set("vip_trials", 0);
    return {{"buy_times", today["vip_trials_bought"].integer()}};
}

Value begin(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::vipTrials);
    const Value id = request["stage_id"];
    const Value trial = require(table("vip_trial_resource")[id], Refusal::noSuchStage);
    require(user.info()["vip_level"].number() >= trial["previp"].number(), Refusal::vipLevelTooLow);
    const int used = user.today()["vip_trials"].integer();
    const bool isPaid = isUnderWay(user, "vip-trial", id);
    require(isPaid || used < user.vipAllows("basetrail"), Refusal::noTrialsLeftToday);
    const Value reply
        = beginMatch(user, "vip-trial", id, ownTeam(user), clubTeam(user.world, trial["battle"], {}, {}));
    if (isPaid)
        return reply;
    user.pay(id::actionPoints, trial["cost"].integer());
    tire(user);
    user.today().set("vip_trials", used + 1);
    return reply;
}

// There are rewards for having played, for a win, and for each further star. Some are one of several things.
Value settle(const User& user, const Value& id, const Score& score)
{
    const Value rewards = user.world["pve"]["vip_trials"][id];
    Winnings won{.userExperience = table("vip_trial_resource")[id]["cost"].integer()};
    for (int reached = 0; reached <= score.stars(); ++reached) {
        const Value reward = user.world.oneOf(rewards.at(std::size_t(reached) + 1));
        won.add(reward["res_id"], reward["res_val"].integer());
    }
    return settled(user, won, score);
}

const Handlers handlers{
    {"pve.GetJRVDailyReq", showTries},
    {"pve.BuyJRVDailyReq", buyTry},
    {"pve.VipTrainBattleBeginReq", begin},
    {"pve.VipTrainBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "vip-trial", request["battle_report"], settle);
        }},
};

}

}
