// What users are given for the money that they pay: once for the first payment, and for what they have paid
// in all while an event runs, in yuan or in the diamonds that they got for it.
#include <string>

#include "core/text.h"
#include "foundation/data/event_ids.h"
#include "foundation/device/game_config.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int outOfReach = 0, ready = 1, taken = 2; // states of a round's rewards

// --- the first payment

bool hasPaid(const User& user)
{
    return user.info()["pay_info"].number() > 0 || user.info()["velmor_pay_info"].number() > 0;
}

bool isFirstGiftReady(const User& user)
{
    return hasPaid(user) && user["activity"]["pay_award"].integer() == 0;
}

Value takeFirstGift(const User& user, const Value&)
{
    needsEvent(user, event_ids::firstRecharge);
    require(user["activity"]["pay_award"].integer() == 0, Refusal::rewardIsTaken);
    require(hasPaid(user), Refusal::taskIsNotDone);
    for (const Value& gift : table("first_recharge"))
        user.give(gift["normal_id"].integer(), gift["normal_num"].integer());
    user["activity"].set("pay_award", 1);
    tellRewards(user);
    return {{"pay_award", 1}};
}

// --- what was paid in all

Value takenRewards(const User& user, std::string_view of)
{
    return begun(payRecords(user), of, Value::record());
}

bool isChristmas(const User& user)
{
    return user.world.season == game_config::christmas;
}

// At Christmas the tiers are others, and count the diamonds that he has paid for.
struct Tiers {
    std::string_view table, paid, taken;
};
Tiers tiersOf(const User& user)
{
    return isChristmas(user) ? Tiers{"total_recharge", "paid_diamonds", "recharges"}
                             : Tiers{"recharge_payback", "paid_yuan", "rebates"};
}

// Tiers that he has reached: 1 for those that he has taken.
Value reachedTiers(const User& user)
{
    const Value reached = Value::list();
    const Tiers tiers = tiersOf(user);
    for (const auto& [key, tier] : table(tiers.table).fields())
        if (payRecords(user)[tiers.paid].number() >= tier["money"].number())
            reached.push(
                {{"key", Value(key).number()}, {"value", takenRewards(user, tiers.taken)[key] ? 1 : 0}});
    return reached;
}

Value rewardsOf(const User& user, const Value& tier)
{
    if (!isChristmas(user))
        return amounts(tier["item"], tier["num"]);
    const Value rewards = amounts(id::gold, tier["gold"]);
    for (const std::string_view column : {"item", "item2", "item3", "item4"})
        if (const auto parts = text::split(tier[column].text(), ","); parts.size() == 2)
            rewards.push({{"res_id", Value(parts[0]).number()}, {"res_val", Value(parts[1]).number()}});
    return rewards;
}

// Rewards for diamonds that were paid for. They are offered anew in each of the event's periods.
struct Rounds {
    int event;
    std::string_view round, taken;
};
constexpr Rounds presents{50000, "present", "presents"};
constexpr Rounds runeStones{21001, "rune_stones", "rune_stones"}; // for championship rings
constexpr int runeStoneType = 1;                                  // by which the game asks for these

Value roundOf(const User& user, const Rounds& rounds)
{
    const Value round = user.world["activity"][rounds.round].copy();
    const Period period = *periodOf(user.world, rounds.event);
    round.set("round", payRecords(user)["pay_round"]);
    round.set("start", period.start);
    round.set("end", period.end);
    round.set("close", period.close);
    return round;
}

// At the New Year each reward is for what he has paid on a day of its own.
bool isEarned(const User& user, const Value& reward)
{
    const Value day = reward["day"],
                paid = day ? user["activity"]["paid_days"][day] : payRecords(user)["paid_diamonds"];
    return paid.number() >= reward["money"].number();
}

int stateOf(const User& user, const Rounds& rounds, const Value& reward)
{
    if (takenRewards(user, rounds.taken)[reward["id"]])
        return taken;
    return isEarned(user, reward) ? ready : outOfReach;
}

Value toldRound(const User& user, const Rounds& rounds)
{
    const Value told = roundOf(user, rounds);
    told.set("paid", payRecords(user)["paid_diamonds"].integer());
    for (const Value& reward : told["reward_list"])
        reward.set("state", stateOf(user, rounds, reward));
    return told;
}

// One that he can take, as long as there is any.
Value readyPresent(const User& user)
{
    for (const Value& reward : user.world["activity"][presents.round]["reward_list"])
        if (stateOf(user, presents, reward) == ready)
            return reward;
    return {};
}

int springDay(const User& user)
{
    return periodOf(user.world, event_ids::springDays)->dayOf(user.now());
}

// After the last of them there is only what he hasn't taken yet.
bool areDaysOver(const User& user)
{
    if (user.world.season != game_config::newYear)
        return false;
    const auto days = int(user.world["activity"][presents.round]["reward_list"].size());
    return user.now() > periodOf(user.world, event_ids::springDays)->close
        || (springDay(user) > days && !readyPresent(user));
}

// The game wants a record for each day. The window of the ordinary events shows only the first record.
Value toldDays(const User& user)
{
    const Value days = Value::list(), round = roundOf(user, presents);
    const Period period = *periodOf(user.world, event_ids::springDays);
    const Value inSight = readyPresent(user)["day"].integer(springDay(user));
    for (const Value& reward : round["reward_list"]) {
        const Value told{{"id", reward["id"]}, {"state", stateOf(user, presents, reward)},
            {"money", reward["money"]}, {"item_list", reward["item_list"]}};
        const int day = reward["day"].integer();
        const double start = period.startOf(day), end = period.startOf(day + 1);
        days.insertAt(reward["day"] == inSight ? 1 : days.size() + 1,
            {{"round", round["round"]}, {"start", start}, {"end", end - 1}, {"close", end},
                {"reward_list", Value::list({told})}});
    }
    return days;
}

Value showPayments(const User& user, const Value& request)
{
    const bool areStones = request["type"] == Value(runeStoneType);
    if (user.world.season == game_config::newYear && isOn(user, presents.event) && !areStones)
        return {{"acmlated_pay_info", toldDays(user)}};
    const Rounds& rounds = areStones ? runeStones : presents;
    const Value records = isOn(user, event_ids::rebate) && !areStones ? reachedTiers(user) : Value::list();
    if (isOn(user, rounds.event))
        records.push(toldRound(user, rounds));
    return {{"acmlated_pay_info", records}};
}

Value takeFromRound(const User& user, const Rounds& rounds, const Value& request)
{
    needsEvent(user, rounds.event);
    const Value round = roundOf(user, rounds);
    require(request["round"] == round["round"], Refusal::eventIsOver);
    const Value reward
        = require(find(round["reward_list"], "id", request["id"].number()), Refusal::noSuchTask);
    require(stateOf(user, rounds, reward) != taken, Refusal::rewardIsTaken);
    require(stateOf(user, rounds, reward) == ready, Refusal::taskIsNotDone);
    takenRewards(user, rounds.taken).set(reward["id"].number(), true);
    return {{"data_list", user.give(reward["item_list"].copy())}};
}

Value takeRebate(const User& user, const Value& request)
{
    needsEvent(user, event_ids::rebate);
    const Value tier
        = require(find(reachedTiers(user), "key", request["id"].number()), Refusal::taskIsNotDone);
    require(tier["value"] == Value(0), Refusal::rewardIsTaken);
    const Tiers tiers = tiersOf(user);
    takenRewards(user, tiers.taken).set(request["id"].number(), true);
    return {{"data_list", user.give(rewardsOf(user, table(tiers.table)[request["id"]]))}};
}

// --- what he has paid for and not taken

void addAll(const Value& list, const Value& rewards)
{
    for (const Value& reward : rewards)
        list.push(reward);
}

Value leftOf(const User& user, const Rounds& rounds)
{
    const Value left = Value::list();
    for (const Value& reward : user.world["activity"][rounds.round]["reward_list"])
        if (stateOf(user, rounds, reward) == ready)
            addAll(left, reward["item_list"]);
    return left;
}

Value leftOfTiers(const User& user)
{
    const Value left = Value::list();
    for (const Value& tier : reachedTiers(user))
        if (tier["value"] == Value(0))
            addAll(left, rewardsOf(user, table(tiersOf(user).table)[tier["key"]]));
    return left;
}

// It comes by mail when it can no longer be taken.
void sendWhatIsLeft(const User& user)
{
    const auto nameOf = [](int event) { return table("limit_time")[event]["name"]; };
    if (isPlanned(user, event_ids::rebate))
        sendLeftRewards(user, nameOf(event_ids::rebate), leftOfTiers(user));
    if (isPlanned(user, presents.event))
        sendLeftRewards(user, nameOf(event_ids::recharge), leftOf(user, presents));
    if (isPlanned(user, runeStones.event))
        sendLeftRewards(user, nameOf(runeStones.event), leftOf(user, runeStones));
}

// The number of the period whose payments count together. Between two seasons they count for nothing.
int payRound(const User& user)
{
    const bool isNewYear = user.world.season == game_config::newYear;
    const Period period = *periodOf(user.world, isNewYear ? event_ids::springDays : event_ids::rebate);
    return user.now() <= period.close ? period.number : 0;
}

const Happening nextRewards([](const User& user) { payRecords(user); });

// Rebates know no rounds.
Value takeReward(const User& user, const Value& request)
{
    const Rounds& rounds = request["type"] == Value(runeStoneType) ? runeStones : presents;
    const Value reply
        = request.has("round") ? takeFromRound(user, rounds, request) : takeRebate(user, request);
    tellRewards(user);
    return reply;
}

const Handlers handlers{
    {"activity.GetPayAwardReq", takeFirstGift},
    {"activity.TotalPayRewardInfoReq", showPayments},
    {"activity.GetTotalPayRewardReq", takeReward},
};

const Event first{{.id = event_ids::firstRecharge,
    .tell = [](const User& user,
                const Value& info) { info.set("pay_award", user["activity"]["pay_award"].integer()); },
    .hasReward = isFirstGiftReady,
    .isDone = [](const User& user) { return user["activity"]["pay_award"].integer() > 0; }}};

// The Christmas events have a window of their own, to which no red dot leads.
const Event tiers{{.id = event_ids::rebate, .hasReward = [](const User& user) {
                       if (isChristmas(user))
                           return false;
                       for (const Value& tier : reachedTiers(user))
                           if (tier["value"] == Value(0))
                               return true;
                       return false;
                   }}};

const Event rounds{{.id = presents.event,
    .tell =
        [](const User& user, const Value& info) {
            if (isOn(user, presents.event))
                info.set("total_pay_list", Value::list({roundOf(user, presents)["round"]}));
        },
    .hasReward = [](const User& user) { return bool(readyPresent(user)); },
    .isOver = areDaysOver}};

}

Value payRecords(const User& user)
{
    const Value own = user["activity"], round = payRound(user), before = begun(own, "pay_round", round);
    if (before == round)
        return own;
    own.set("pay_round", round); // whoever asks for them now finds the old ones still
    if (before != Value(0))
        sendWhatIsLeft(user);
    for (const std::string_view field :
        {"paid_yuan", "paid_diamonds", "paid_days", "rebates", "recharges", "presents", "rune_stones"})
        own.set(field, {});
    return own;
}

}
