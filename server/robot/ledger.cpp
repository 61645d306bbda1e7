/*
 * Works by difference: after a granted request it compares the counts that the user now has with
 * the last ones noted, and books each change under the thing, the message and the period. The
 * grant's day is kept as well, by message and by task, and daysOf reads these lists. The day must
 * be set before requests are entered.
 */
#include "server/robot/ledger.h"

#include <cstdlib>
#include <utility>

#include "server/ids.h"

namespace server {

namespace {

std::string key(const std::string& message, const Value& task)
{
    return message + " " + task.text();
}

void count(Flow& flow, int change)
{
    (change > 0 ? flow.in : flow.out) += std::abs(change);
}

}

void Ledger::enter(const User& user, const std::string& message, const Value& request)
{
    // Held starts at zero for an id not seen before, so the first count goes in as income. Days 1
    // to 10 fall into period 0, day 11 into period 1.
    const auto note = [&](int id, int now) {
        const int change = now - std::exchange(held[id], now);
        if (change == 0)
            return;
        count(things[id], change);
        count(sourcesOf[id][message][(day - 1) / daysInPeriod], change);
    };
    for (const int id : {id::gold, id::diamonds, id::honour, id::prestige, id::actionPoints, id::cityTokens,
             id::peakCoins, id::quizPoints, id::guildCoins, id::lottoSlips})
        note(id, user.count(id));
    for (const Value& role : user.list("role", "role_info_vec"))
        note(role["role_template_id"].integer(), role["same_role_num"].integer());
    for (const Value& item : user.list("item", "item_info_vec"))
        note(item["item_template_id"].integer(), item["item_count"].integer());
    granted[message].push_back(day);
    if (request.has("task_id"))
        granted[key(message, request["task_id"])].push_back(day);
}

const std::vector<int>& Ledger::daysOf(const std::string& message, const Value& task) const
{
    // A reference is returned, so the empty list has to outlive the call.
    static const std::vector<int> never;
    const auto found = granted.find(task ? key(message, task) : message);
    return found == granted.end() ? never : found->second;
}

}
