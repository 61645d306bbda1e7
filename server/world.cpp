#include "server/world.h"

#include <algorithm>
#include <chrono>
#include <random>

#include "core/messages.h"
#include "server/patterns.h"
#include "server/roles.h"
#include "server/user.h"

namespace server {

namespace {

constexpr std::string_view readyMade = "1"; // the account that owns a grown club from the start
constexpr double firstUserId = 1'000'123'456;

void replaceFields(const Value& record, const Value& others)
{
    for (const auto& [name, value] : others.fields())
        record.set(name, value);
}

// The files tell of a player only what sets him apart from his card.
Value wholeRoles(const Value& told)
{
    const Value roles = Value::list();
    for (const Value& role : told) {
        roles.push(newRole(role["role_template_id"].integer()));
        replaceFields(roles.at(roles.size()), role);
        updateAttributes(roles.at(roles.size()));
    }
    return roles;
}

}

std::int64_t Clock::now() const
{
    using namespace std::chrono;
    return held.value_or(duration_cast<seconds>(system_clock::now().time_since_epoch()).count()) + ahead;
}

clocks::Date Clock::date() const
{
    return clocks::date(now(), clocks::Zone::server);
}

void Clock::hold(const clocks::Date& date)
{
    held = clocks::seconds(date, clocks::Zone::server);
    ahead = 0;
}

void Clock::advance(std::int64_t seconds)
{
    ahead += seconds;
}

World::World(std::string startFolder, std::string_view ownSeason)
    : season(ownSeason)
    , chance(std::random_device{}())
    , start(std::move(startFolder))
    , people(Value::record())
{
    if (clocks::held()) // a test holds the device's; the server begins at the same time
        clock.hold(clocks::date(clocks::now(), clocks::Zone::server));
    shared = begin("world");
    if (!season.empty())
        for (const auto& [package, fields] : begin(season).fields())
            replaceFields(begun(shared, package, Value::record()), fields);
}

Value World::begin(const std::string& beginning) const
{
    return fill(readFolder(start + "/" + beginning), [this](std::string_view) { return clock.now(); });
}

// What is handed out may be changed, so an attempt keeps how it was.
Value World::open(const Value& records, std::string_view name)
{
    const auto isKept = [&](const Kept& kept) { return kept.records.is(records) && kept.name == name; };
    if (before && std::ranges::none_of(*before, isKept))
        before->push_back({records, std::string(name), records[name].copy()});
    return records[name];
}

User World::user(const std::string& account)
{
    const Value records = open(people, account);
    return records ? User(*this, account, records)
                   : addUser(account, account == readyMade ? "grown" : "newcomer");
}

User World::addUser(const std::string& account, const std::string& beginning)
{
    const Value records = begin("newcomer");
    replaceFields(records, begin(beginning));
    records["role"].set("role_info_vec", wholeRoles(records["role"]["role_info_vec"]));
    const User user(*this, account, records);
    user.info().set("user_id", firstUserId + double(people.size()));
    user.info().set("ap_start_time", clock.now());
    begun(user.info(), "create_time", clock.now());
    people.set(account, records);
    return user;
}

std::vector<User> World::users()
{
    std::vector<User> users;
    for (const auto& [account, records] : people.fields())
        users.push_back(user(std::string(account)));
    return users;
}

std::optional<User> World::find(const Value& userId)
{
    for (const auto& [account, records] : people.fields())
        if (records["user"]["user_info"]["user_id"].number() == messages::number64(userId))
            return user(std::string(account));
    return std::nullopt;
}

Value World::operator[](std::string_view package)
{
    begun(shared, package, Value::record());
    return open(shared, package);
}

Value World::oneOf(const Value& list)
{
    return list.empty() ? Value() : list.at(std::size_t(chance.random(int(list.size()))));
}

Value World::attempt(const std::function<Value()>& deed)
{
    before.emplace();
    try {
        const Value result = deed();
        before.reset();
        return result;
    } catch (...) {
        for (const Kept& kept : *before)
            kept.records.set(kept.name, kept.value);
        before.reset();
        pushes.clear();
        throw;
    }
}

Value begun(const Value& record, std::string_view field, const Value& fresh)
{
    if (!record.has(field))
        record.set(field, fresh);
    return record[field];
}

}
