#include "foundation/user/told_anew.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "foundation/data/thing_ids.h"
#include "foundation/user/replies.h"
#include "foundation/user/user_data.h"

namespace {

struct Known {
    Value replies, balances;
};

struct State {
    bool isUnderWay = false;
    std::optional<Known> shown; // as screens have read it; none while that holds
};

State& state()
{
    static State& state = *new State;
    return state;
}

// --- what says something else

// Balances that the user's record repeats, which change without it, and clocks that go on by themselves.
constexpr std::string_view passing[]{"money", "gift_money", "velmor_money", "velmor_gift_money", "coin",
    "prestige", "sanguo_token", "action_point", "ap_start_time", "ap_elapse_time", "last_online_time"};

bool isPassing(std::string_view field)
{
    return std::ranges::find(passing, field) != std::end(passing);
}

// But for what passes, wherever it stands.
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

// What passes is as it was told last.
void takePassing(const Value& known, const Value& told)
{
    if (told.kind() == Value::Kind::list)
        for (std::size_t n = 1; n <= told.size(); ++n)
            takePassing(known.at(n), told.at(n));
    else if (told.kind() == Value::Kind::record)
        for (const auto& [field, value] : told.fields())
            isPassing(field) ? known.set(field, value) : takePassing(known[field], value);
}

// --- what is known

// Screens keep things for each other, too.
bool isReply(std::string_view key)
{
    return key.ends_with("Res");
}

Value replies()
{
    const Value all = Value::record();
    for (const auto& [key, value] : SceneManager::allData().fields())
        if (isReply(key))
            all.set(key, value);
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

void remember()
{
    if (!state().shown) // else some of it is asked for once more
        state().shown = Known{replies(), balances()};
}

void begin()
{
    remember();
    state().isUnderWay = true;
}

void forget()
{
    state() = {};
}

bool isNews(std::string_view key, const Value& known, const Value& told)
{
    if (!state().isUnderWay || !known || !isReply(key) || !saysTheSame(known, told))
        return true;
    takePassing(known, told);
    return false;
}

Difference end()
{
    const Known before = std::exchange(state(), {}).shown.value_or(Known());
    Difference difference;
    const Value now = balances();
    for (const auto& [currency, balance] : before.balances.fields()) // no screen shows one that wasn't known
        difference.isRicherOrPoorer |= !(now[currency] == balance);
    for (const auto& [key, reply] : before.replies.fields())
        if (!saysTheSame(reply, SceneManager::allData()[key]))
            difference.replies.emplace(key);
    return difference;
}

}
