#include "server/world.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <random>
#include <stdexcept>

#include "core/json.h"
#include "core/messages.h"
#include "core/random.h"
#include "server/patterns.h"
#include "server/refusal.h"
#include "server/renewal.h"
#include "server/roles.h"
#include "server/user.h"

namespace server {

namespace {

constexpr std::string_view readyMade = "1"; // the account that owns a grown club from the start
constexpr double firstUserId = 1'000'123'456;
constexpr std::string_view startData = "start"; // the package in which a file keeps those that it has seen

std::string beginningOf(std::string_view account)
{
    return account == readyMade ? "grown" : "newcomer";
}

void replaceFields(const Value& record, const Value& others)
{
    for (const auto& [name, value] : others.fields())
        record.set(name, value);
}

// Of the machine, in seconds. This clock can't be set, and goes on while the machine sleeps. Those of
// core/clock.h belong to the game's thread.
std::int64_t sinceStart()
{
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec;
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

Clock::Clock()
    : ahead(std::time(nullptr) - sinceStart())
{
}

std::int64_t Clock::now() const
{
    return held.value_or(sinceStart()) + ahead;
}

clocks::Date Clock::date() const
{
    return clocks::date(now(), zone);
}

int Clock::today() const
{
    return dayOf(double(now()));
}

int Clock::dayOf(double time)
{
    return int(std::floor(clocks::days(clocks::seconds({}, zone), std::int64_t(time), zone)));
}

double Clock::timeOn(int day, double hour)
{
    constexpr double minutes = 60;
    const clocks::Date first;
    return double(clocks::seconds(
        {first.year, first.month, first.day + day, 0, int(std::lround(hour * minutes))}, zone));
}

void Clock::hold(const clocks::Date& date)
{
    held = clocks::seconds(date, zone);
    ahead = 0;
}

void Clock::advance(std::int64_t seconds)
{
    ahead += seconds;
}

World::World(std::string startFolder, std::string_view ownSeason, const std::string& file)
    : season(ownSeason)
    , chance(double(chance::given().value_or(std::random_device{}())))
    , start(std::move(startFolder))
    , database(file.empty() ? nullptr : std::make_unique<Database>(file))
    , people(Value::record())
    , shared(Value::record())
{
    if (clocks::held()) // a test holds the device's; the server begins at the same time
        clock.hold(clocks::date(clocks::now(), Clock::zone));
    if (database)
        load(file);
    attempt([this] {
        keep("", shared);
        if (shared.empty())
            replaceFields(shared, begin("world"));
        if (database) {
            goOnInTime();
            renew();
        }
        return Value();
    });
}

void World::load(const std::string& file)
{
    for (const Database::Row& row : database->rows()) {
        const json::Parsed content = json::parse(row.content);
        if (!content.value)
            throw std::runtime_error(
                "the world in " + file + " is damaged: " + row.owner + " " + row.package);
        (row.owner.empty() ? shared : begun(people, row.owner, Value::record()))
            .set(row.package, *content.value);
    }
}

// When the machine's clock has been put back since the world was last in use, the world stays some days ahead
// of it, or nothing would come again before that date. Once the clock is right again it does without them.
// Systems that share a machine may differ by some hours.
void World::goOnInTime()
{
    constexpr double day = 86'400;
    const Value kept = open("", shared, "clock");
    clock.advance(std::int64_t(kept["ahead"].number()));
    double last = kept["started"].number();
    for (const Value& records : people)
        last = std::max(last, records["user"]["last_seen"].number());
    const double back = std::ceil((last - double(clock.now())) / day) * day, known = kept["back"].number();
    const double lasting = back < known / 2 ? back : std::max(back, known); // goes on with the clock's days
    kept.set("back", back > day ? lasting : 0);
    clock.advance(std::int64_t(kept["back"].number()));
    kept.set("started", clock.now());
}

// What is new in the start data since the file was last in use reaches everybody in it.
void World::renew()
{
    const Value seen = shared[startData], now = Value::record();
    for (const char* beginning : {"world", "newcomer", "grown"})
        now.set(beginning, patterns(beginning));
    if (seen == now)
        return;
    shared.set(startData, now);
    if (!seen)
        return;
    const auto bring = [&](std::string_view account, const Value& records, const std::string& beginning) {
        for (const auto& [package, value] : now[beginning].fields())
            open(account, records, package);
        const StartData data{seen[beginning], now[beginning], begin(beginning)};
        for (const std::string& path : server::renew(records, data, account.empty()))
            std::printf(
                "This world goes on without what is new in %s/%s.\n", beginning.c_str(), path.c_str());
    };
    bring("", shared, "world");
    for (const Value& club : shared["rival"]["list"])
        club.set("fighting_capacity", {}); // is counted anew
    shared["pvp"].set("clubs", {});        // which the arena ranks anew
    for (const auto& [account, records] : people.fields())
        bring(account, records, beginningOf(account));
}

Value World::patterns(const std::string& beginning) const
{
    const bool isShared = beginning == "world";
    const Value records = readFolder(start + (isShared ? "/world" : "/newcomer"));
    if (!isShared)
        replaceFields(records, readFolder(start + "/" + beginning));
    else if (!season.empty())
        for (const auto& [package, fields] : readFolder(start + "/" + season).fields())
            replaceFields(begun(records, package, Value::record()), fields);
    return records;
}

Value World::begin(const std::string& beginning) const
{
    const Value records = fill(patterns(beginning), [this](std::string_view name) {
        constexpr std::string_view now = "now";
        return double(clock.now()) + Value(name.substr(now.size())).number(); // "now-86400"
    });
    if (const Value role = records["role"])
        role.set("role_info_vec", wholeRoles(role["role_info_vec"]));
    return records;
}

User World::user(const std::string& account)
{
    const Value records = people[account];
    if (!records)
        return addUser(account, beginningOf(account));
    if (before)
        keep(account, records);
    return User(*this, account, records);
}

User World::addUser(const std::string& account, const std::string& beginning)
{
    double last = firstUserId - 1;
    for (const Value& other : people)
        last = std::max(last, other["user"]["user_info"]["user_id"].number());
    const User user(*this, account, begin(beginning));
    attempt([&] { // or a part of the one that is under way
        people.set(account, user.records);
        keep(account, user.records, true);
        user.info().set("user_id", last + 1);
        user.info().set("ap_start_time", clock.now());
        begun(user.info(), "create_time", clock.now());
        // Those of the things that he begins with aren't given again when they are gone.
        user.newNumber(user.list("equip", "equip_info_vec"), "equip_id");
        user.newNumber(user.list("mail", "mail_list"), "mail_id");
        if (beginning == "grown") // with some of the things that only this season's events take
            user.give(shared["activity"]["grown_club"]);
        return Value();
    });
    return user;
}

bool World::knows(const std::string& account) const
{
    return people.has(account) || account == readyMade;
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
    return open("", shared, package);
}

Value World::oneOf(const Value& list)
{
    return list.empty() ? Value() : list.at(std::size_t(chance.random(int(list.size()))));
}

Value World::someOf(const Value& list, std::size_t count)
{
    const Value left = Value::list(), drawn = Value::list();
    for (const Value& each : list)
        left.push(each);
    while (drawn.size() < count && !left.empty()) {
        const auto place = std::size_t(chance.random(int(left.size())));
        drawn.push(left.at(place));
        left.removeAt(place);
    }
    return drawn;
}

World::Kept& World::keep(std::string_view account, const Value& records, bool isNew)
{
    const auto found
        = std::ranges::find_if(*before, [&](const Kept& kept) { return kept.records.is(records); });
    if (found != before->end())
        return *found;
    const Value packages = Value::record();
    if (!isNew)
        replaceFields(packages, records);
    return before->emplace_back(Kept{std::string(account), records, packages, Value::record(), isNew});
}

// What is handed out may be changed.
Value World::open(std::string_view account, const Value& records, std::string_view package)
{
    if (before) {
        const Kept& kept = keep(account, records);
        if (kept.packages.has(package) && !kept.opened.has(package))
            kept.opened.set(package, kept.packages[package].copy());
    }
    return begun(records, package, Value::record());
}

Value World::attempt(const std::function<Value()>& deed)
{
    if (before) // it belongs to the one that is under way
        return deed();
    const std::size_t pushed = pushes.size();
    before.emplace();
    try {
        const Value result = deed();
        if (database)
            database->write(changes());
        before.reset();
        return result;
    } catch (...) {
        undo();
        before.reset();
        pushes.erase(pushes.begin() + std::ptrdiff_t(pushed), pushes.end());
        throw;
    }
}

std::vector<Database::Row> World::changes() const
{
    std::vector<Database::Row> rows;
    for (const Kept& kept : *before) {
        for (const auto& [package, value] : kept.records.fields()) {
            const Value earlier = (kept.opened.has(package) ? kept.opened : kept.packages)[package];
            if (earlier.is(value) || earlier == value)
                continue;
            rows.push_back({kept.account, std::string(package), json::write(value)});
            // A client may send anything as a text. What couldn't be read again is refused.
            require(json::parse(rows.back().content).value.has_value(), Refusal::badRequest);
        }
        for (const auto& [package, value] : kept.packages.fields())
            if (!kept.records.has(package))
                rows.push_back({kept.account, std::string(package), ""});
    }
    return rows;
}

void World::undo()
{
    for (const Kept& kept : *before) {
        if (kept.isNew) {
            people.set(kept.account, {});
            continue;
        }
        kept.records.clear();
        replaceFields(kept.records, kept.packages);
        replaceFields(kept.records, kept.opened);
    }
}

Value begun(const Value& record, std::string_view field, const Value& fresh)
{
    if (!record.has(field))
        record.set(field, fresh);
    return record[field];
}

}
