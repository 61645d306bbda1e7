/*
 * Takes a snapshot of the cached replies and the balances, and later says which of them have
 * changed. The caller gets one from known() and hands it to since() afterwards, which reads the
 * present state itself. Replies are compared without the fields that change by themselves, and
 * balances apart from them, so that spending money doesn't make a reply look new.
 */
#include "foundation/told_anew.h"

#include <algorithm>
#include <iterator>

#include "foundation/data/thing_ids.h"
#include "foundation/scene_manager.h"
#include "foundation/user_data.h"

namespace {

// Balances that the user's record repeats, which change without it, and clocks that go on by themselves.
constexpr std::string_view passing[]{"money", "gift_money", "velmor_money", "velmor_gift_money", "coin",
    "prestige", "sanguo_token", "action_point", "ap_start_time", "ap_elapse_time", "last_online_time"};

bool isPassing(std::string_view field)
{
    return std::ranges::find(passing, field) != std::end(passing);
}

Value replies()
{
    const Value all = Value::record();
    for (const auto& [key, value] : SceneManager::state().data.fields())
        if (told_anew::isReply(key))
            all.set(key, value);
    // Copied, because the cache's records are shared: a later change to one would show in the
    // snapshot as well, and no difference would be found.
    return all.copy();
}

// Without action points, which come back by themselves.
Value balances()
{
    const cUserData::User& user = cUserData::user();
    const Value all = user.balances.copy();
    all.set(thing_ids::actionPoints, {});
    all.set("gold", user.gold);
    all.set("diamonds", cUserData::diamonds());
    all.set("prestige", user.reputation);
    all.set("tokens", user.sanguo_token);
    return all;
}

}

namespace told_anew {

// Records are compared from both sides, so a field that only `now` has counts too: {level 5, coin
// 10} says the same as {level 5, coin 20}, but not as {level 5, exp 1}. Lists must agree in length
// and order.
bool saysTheSame(const Value& before, const Value& now)
{
    const auto isIn = [](const Value& one, const Value& other) {
        for (const auto& [field, value] : one.fields())
            if (!isPassing(field) && !saysTheSame(value, other[field]))
                return false;
        return true;
    };
    if (before.kind() != now.kind() || before.kind() < Value::Kind::list)
        return before == now;
    return before.kind() == Value::Kind::record ? isIn(before, now) && isIn(now, before)
                                                : std::ranges::equal(before, now, saysTheSame);
}

// Writes into `known` itself. List entries are paired by their place.
void takePassing(const Value& known, const Value& told)
{
    if (told.kind() == Value::Kind::list)
        for (std::size_t n = 1; n <= told.size(); ++n)
            takePassing(known.at(n), told.at(n));
    else if (told.kind() == Value::Kind::record)
        for (const auto& [field, value] : told.fields())
            isPassing(field) ? known.set(field, value) : takePassing(known[field], value);
}

bool isReply(std::string_view key)
{
    return key.ends_with("Res");
}

Known known()
{
    return {replies(), balances()};
}

Difference since(const Known& before)
{
    Difference difference;
    const Value now = balances();
    for (const auto& [currency, balance] : before.balances.fields()) // no screen shows one that wasn't known
        difference.isRicherOrPoorer |= !(now[currency] == balance);
    // A reply that came only after the snapshot isn't reported, for the loop goes through the old
    // ones.
    for (const auto& [key, reply] : before.replies.fields())
        if (!saysTheSame(reply, SceneManager::state().data[key]))
            difference.replies.emplace(key);
    return difference;
}

}
