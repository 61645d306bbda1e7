// The carnival of a new server. Each of its first days has a gift, another one for what the user has paid,
// something cheap for those who come first, and tasks. All of it can be had from that day on until the
// carnival closes; gifts are given out a little longer.
#include <algorithm>

#include "foundation/data/event_ids.h"
#include "server/deeds.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/tables.h"

namespace server {

namespace {

// Everything hangs on the time the server opened: the day reached, the closing and the later end
// are worked out from it. Requests check these times and the user's record before they give or
// sell something. After the closing only gifts can still be had. At the end a happening mails the
// paid gifts that are left to all users and takes the carnival off the list of activities. What a
// user has taken is in his own record, while the number of goods sold is shared by the whole
// server.
constexpr int days = 7;

// --- its times

// The start data says for how many days the server has been open when it begins.
double openedAt(const User& user)
{
    const Value shared = user.world["opt_open_server"];
    const int firstDay = user.world.clock.today() - shared["days_open"].integer();
    // The first result has to be kept. Today moves on, so the same sum done a day later would give
    // a later opening.
    return begun(shared, "open_server_time", Clock::timeOn(firstDay)).number();
}

double closesAt(const User& user)
{
    const Value row = table("limit_time")[event_ids::carnival];
    // Only the distance between the two columns counts, not their dates. If end is ten days after
    // start, the carnival closes ten days after the server opened.
    return openedAt(user) + row["end"].number() - row["start"].number();
}

double endsAt(const User& user)
{
    const Value row = table("limit_time")[event_ids::carnival];
    return closesAt(user) + row["display_end"].number() - row["end"].number();
}

bool isClosed(const User& user)
{
    return user.now() >= closesAt(user);
}

int daysReached(const User& user)
{
    // The opening day is day 1. Two days later it is day 3, and nine days later still day 7, so
    // the result always fits the rows of the seven days.
    return std::clamp(daysSince(user, openedAt(user)) + 1, 1, days);
}

// --- gifts

struct Gift {
    std::string_view taken, ids, counts; // a field of the day's record, and columns
};
// The first gift only needs its day to be reached, the second also needs enough paid. Functions
// that take a Gift serve both, as the columns and the field for the mark come with it.
constexpr Gift forComing{"daily_gift", "item", "num"}, forPaying{"pay_info", "item_recharge", "num_recharge"};
// Purchases are marked by day in the same record as the gifts, under a field of their own.
constexpr std::string_view bought = "sale_item_state";

Value records(const User& user)
{
    return user["opt_open_server"];
}

Value rowOf(int number)
{
    return table("newsever_daily_gift")[number];
}

// In tenths of a yuan.
double paidInAll(const User& user)
{
    return user.info()["pay_info"].number() + user.info()["velmor_pay_info"].number();
}

bool hasEarned(const User& user, const Gift& gift, int number)
{
    // The two gifts are told apart by their field. The sum is all the user has paid, not what he
    // paid on that day, so one large payment can earn the gifts of several days.
    return gift.taken != forPaying.taken || paidInAll(user) >= rowOf(number)["recharge"].number();
}

bool canTake(const User& user, const Gift& gift, int number)
{
    // Does not look at whether the day has been reached. Callers count no further than
    // daysReached.
    return hasEarned(user, gift, number) && !hasTaken(records(user), gift.taken, number);
}

// --- tasks

Value paidTasks(const User& user)
{
    // Kept by the text of the task's id. An entry means that the reward has been given.
    return begun(records(user), "tasks_paid", Value::record());
}

// None are left when the carnival has closed.
Value toldTasks(const User& user)
{
    const Value told = Value::list();
    if (!isClosed(user))
        for (const auto& [id, task] : table("newserver_operations").fields())
            if (task["day"].integer() <= daysReached(user))
                told.push(toldTask(user, id, task, paidTasks(user).has(id)));
    return told;
}

// --- the red dot

bool hasReward(const User& user)
{
    if (!isOn(user, event_ids::carnival))
        return false;
    // Goes through all days reached, since an earlier gift can still be taken. After the closing
    // toldTasks is empty, so only gifts can light the dot.
    for (int number = 1; number <= daysReached(user); ++number)
        if (canTake(user, forComing, number) || canTake(user, forPaying, number))
            return true;
    return std::ranges::any_of(toldTasks(user),
        [](const Value& task) { return task["cur_idx"].number() > task["cur_award_idx"].number(); });
}

void tellNews(const User& user)
{
    // To be called after the marks have been set, or the dot would still count what has just been
    // taken.
    user.push("notify.GameInfoNotify", {{"open_server_gift", hasReward(user)}});
}

// --- requests

Value show(const User& user, const Value&)
{
    needsEvent(user, event_ids::carnival);
    const Value reached = Value::list();
    for (int number = 1; number <= daysReached(user); ++number) {
        // This number is how many all users together have bought, while the flags below are the
        // user's own, told as 0 or 1.
        const Value told{{"day_index", number},
            {"sale_item_has_buy", user.world["opt_open_server"]["sold"][number].integer()}};
        for (const std::string_view field : {forComing.taken, forPaying.taken, bought})
            told.set(field, int(hasTaken(records(user), field, number)));
        reached.push(told);
    }
    return {{"data_list", reached}, {"day_task_info", toldTasks(user)}, {"user_pay_info", paidInAll(user)},
        {"close_time", closesAt(user)}, {"display_end_time", endsAt(user)},
        {"open_server_time", openedAt(user)}};
}

int dayAskedFor(const User& user, const Value& request)
{
    needsEvent(user, event_ids::carnival);
    const int number = request["day_index"].integer();
    // The number comes from the client and picks a table row afterwards, so it is held between 1
    // and the day reached.
    require(number >= 1 && number <= daysReached(user), Refusal::eventNotStarted);
    return number;
}

Value takeGift(const User& user, const Value& request)
{
    const int number = dayAskedFor(user, request);
    // Any reward_type other than 1 means the gift for coming.
    const Gift& gift = request["reward_type"] == Value(1) ? forPaying : forComing;
    require(hasEarned(user, gift, number), Refusal::taskIsNotDone);
    markTaken(records(user), gift.taken, number);
    const Value things = user.give(amounts(rowOf(number)[gift.ids], rowOf(number)[gift.counts]));
    tellNews(user);
    return {{"data_list", things}};
}

Value buy(const User& user, const Value& request)
{
    const int number = dayAskedFor(user, request);
    require(!isClosed(user), Refusal::eventIsOver);
    require(!hasTaken(records(user), bought, number), Refusal::goodsLimitReached);
    // The row has one limit for the whole server, apart from the one purchase a day's offer allows
    // each user. With a limit_num of 100, the buyer who finds 99 sold gets the last one, and the
    // next is refused.
    const Value row = rowOf(number), sold = begun(user.world["opt_open_server"], "sold", Value::record());
    const int before = sold[number].integer();
    require(before < row["limit_num"].integer(), Refusal::goodsAreSoldOut);
    // Paying comes before both marks, so a user who cannot pay uses up neither his own purchase
    // nor one of the server's.
    user.pay(id::diamonds, row["price_sale"].integer());
    markTaken(records(user), bought, number);
    sold.set(number, before + 1);
    return {{"item_has_buy", before + 1}, {"data_list", user.give(amounts(row["id_sale"], row["num_sale"]))}};
}

Value payTask(const User& user, const Value& request)
{
    // An id that is not in the table is refused here, before the columns of the task are read.
    const Value id = request["task_id"],
                task = require(table("newserver_operations")[id], Refusal::noSuchTask);
    needsEvent(user, event_ids::carnival);
    require(!isClosed(user), Refusal::eventIsOver);
    require(task["day"].integer() <= daysReached(user), Refusal::eventNotStarted);
    require(!paidTasks(user).has(id.text()), Refusal::taskRewardIsTaken);
    // Worked out anew from the task's conditions, so the client's word is not enough.
    require(Goal(task["Conditions"]).isReached(user), Refusal::taskIsNotDone);
    // Marked before tellNews, which goes through the tasks again and would otherwise count this
    // one as open.
    paidTasks(user).set(id.text(), true);
    const Value things = user.give(amounts(task["item_id"], task["item_num"]));
    tellNews(user);
    return {{"items", things}, {"task_info", toldTask(user, id, task, true)}};
}

const Handlers handlers{
    {"opt_open_server.OptOpenServerInfoReq", show},
    {"opt_open_server.TakeRewardReq", takeGift},
    {"opt_open_server.BuySaleItemReq", buy},
    {"task.GetNewserverRewardReq", payTask},
};

const News news{[](const User& user, const Value& told) { told.set("open_server_gift", hasReward(user)); }};

// What he has paid for and not taken comes by mail.
void sendWhatIsLeft(const User& user)
{
    const Value left = Value::list();
    // Gifts for coming are not sent, so those not taken by now are lost. The paid ones of all days
    // go into a single mail.
    for (int number = 1; number <= daysReached(user); ++number)
        if (canTake(user, forPaying, number))
            for (const Value& thing : amounts(rowOf(number)[forPaying.ids], rowOf(number)[forPaying.counts]))
                left.push(thing);
    sendLeftRewards(user, table("limit_time")[event_ids::carnival]["name"], left);
}

const Happening end([](const User& user) {
    if (!isOn(user, event_ids::carnival) || user.now() < endsAt(user))
        return;
    // Whichever user this runs for, it serves all of them. The gifts are not marked as taken by
    // the mail, so removing the carnival below is what has to keep them from being sent again.
    for (const User& each : user.world.users())
        sendWhatIsLeft(each);
    // The other events are gathered in a new list, so nothing is removed from the old one while
    // the loop goes through it.
    const Value left = Value::list();
    for (const Value& event : user.world["activity"]["activity_list"])
        if (event != Value(event_ids::carnival))
            left.push(event);
    user.world["activity"].set("activity_list", left);
});

}

}
