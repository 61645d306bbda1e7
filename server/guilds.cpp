/*
 * Keeps the guilds as plain records in the world's "association" record: the briefs in one list,
 * and under each guild's number its lists and its record of the day. A Guild is only a handle on
 * the world and one brief. Its methods are const and yet write, since they change the records
 * behind the handle. Who belongs where stands twice, in the guild's "members" and in the user's
 * guild_id, so admit and dismiss change both, and ownGuild mends the list when only the number is
 * there. Readers get copies from told and people, while list, today and member give the stored
 * records themselves.
 */
#include "server/guilds.h"

#include <string>

#include "core/messages.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr double week = 7 * 86'400;      // seconds
constexpr std::size_t longestList = 200; // entries; a reply has room for no more than 64 KB

double userId(const User& user)
{
    return user.info()["user_id"].number();
}

// Goes from the back, as removing an entry moves up those behind it. Places count from 1. An id
// that isn't there changes nothing, and one that stands there twice goes twice.
void erase(const Value& people, double id)
{
    for (std::size_t place = people.size(); place > 0; --place)
        if (people.at(place)["member_id"].number() == id)
            people.removeAt(place);
}

Value levelOf(const Guild& guild)
{
    return table("guild_guild")[guild.brief["lv"]];
}

// Old deeds are dropped only when a new one is written, so reading has to leave them out as well.
// A deed exactly seven days old no longer counts, the same border as in countForWeek.
double sumOfWeek(const World& world, const Value& deeds)
{
    double sum = 0;
    for (const Value& deed : deeds)
        if (deed["time"].number() > double(world.clock.now()) - week)
            sum += deed["amount"].number();
    return sum;
}

std::string nameOf(World& world, double id)
{
    const std::optional<User> user = world.find(id);
    return (user ? user->info() : knownRival(world, id))["user_name"].text();
}

// Of those from the file, the guild's own record says what they do and have given, and `away` since when they
// are gone.
Value person(World& world, const Value& record)
{
    // A copy, because what is added below is for the game and must not get into the guild's stored
    // record.
    const Value told = record.copy(), id = record["member_id"];
    const std::optional<User> user = world.find(id);
    const Value info = user ? user->info() : knownRival(world, id);
    told.set("name", info["user_name"]);
    told.set("player_lv", info["level"]);
    // For those from the file `away` is a span in seconds: with 3600 he was last seen an hour ago,
    // whenever one asks.
    told.set("last_online_time",
        user ? (*user)["user"]["last_seen"].number() : double(world.clock.now()) - record["away"].number());
    told.set("active_contibute",
        sumOfWeek(world, user ? user->list("association", "contribution") : record["contribution"]));
    if (user)
        told.set("change_times", sumOfWeek(world, user->list("association", "challenges")));
    // These are for the server's own reckoning and are emptied in the copy only. The next call
    // still finds them in the record.
    for (const char* const own : {"away", "contribution", "gave_at"})
        told.set(own, {});
    return told;
}

}

Guild::Guild(World& ownWorld, const Value& ownBrief)
    : world(ownWorld)
    , brief(ownBrief)
{
}

// Begins whatever is missing on the way, so a new guild needs no preparation. The list is the
// stored one: pushing to it changes the guild.
Value Guild::list(std::string_view name) const
{
    const Value all = begun(world["association"], "records", Value::record());
    return begun(begun(all, brief["association_id"].text(), Value::record()), name, Value::list());
}

Value Guild::today() const
{
    const Value all = begun(world["association"], "days", Value::record());
    return ofToday(world.clock, begun(all, brief["association_id"].text(), Value::record()));
}

// The counted fields go into a copy of the brief, so they can't grow stale in the world.
// "activeness" is the sum of what the present members have given within the week; who leaves takes
// his share with him.
Value Guild::told() const
{
    const Value all = brief.copy();
    double contributed = 0;
    for (const Value& member : people("members"))
        contributed += member["active_contibute"].number();
    all.set("cur_number", list("members").size());
    all.set("max_number", levelOf(*this)["num"]);
    all.set("activeness", contributed);
    all.set("one_day_exp", today()["exp"].number());
    return all;
}

Value Guild::member(double id) const
{
    return require(find(list("members"), "member_id", id), Refusal::memberHasLeft);
}

Value Guild::applicant(double id) const
{
    return require(find(list("applicants"), "member_id", id), Refusal::applicationIsOutdated);
}

Value Guild::people(std::string_view name) const
{
    const Value all = Value::list();
    for (const Value& record : list(name))
        all.push(person(world, record));
    return all;
}

// Also true when there are more members than the level has room for.
bool Guild::isFull() const
{
    return double(list("members").size()) >= levelOf(*this)["num"].number();
}

// Whether there is room is not asked here but in admit, when the application is accepted.
void Guild::apply(double id) const
{
    require(!find(list("applicants"), "member_id", id), Refusal::appliedAlready);
    list("applicants").push({{"member_id", id}});
}

void Guild::refuse(double id) const
{
    erase(list("applicants"), id);
}

// Whoever is in a guild applies to no other any more.
void Guild::admit(double id, int position) const
{
    // Comes before the first change, so that a full guild leaves his applications elsewhere as
    // they are.
    require(!isFull(), Refusal::guildIsFull);
    for (const Value& other : guilds(world))
        Guild(world, other).refuse(id);
    // Doesn't look whether he is on the list already; that is up to the caller, as ownGuild does
    // it.
    list("members").push({{"member_id", id}, {"position", position}});
    // People from the file have no user record, so for them the list alone says where they belong.
    if (const std::optional<User> user = world.find(id))
        user->info().set("guild_id", brief["association_id"]);
}

void Guild::dismiss(double id) const
{
    erase(list("members"), id);
    if (const std::optional<User> user = world.find(id))
        user->info().set("guild_id", 0);
}

// Needs the stored record, as member() gives it; a change to one from people() would be lost with
// the copy. Nobody else's position changes, so a former president needs a call of his own.
void Guild::promote(const Value& member, int position) const
{
    member.set("position", position);
    if (position == position::president)
        brief.set("president_id", member["member_id"]);
}

// An id of 0 stands for nobody, and its fields are left out, as with LEVELUP. Names are written
// down as they are now, not looked up when the log is read.
void Guild::note(std::string_view event, double by, double to) const
{
    const Value entry{{"log_type", "GUILD_LOG_" + std::string(event)}, {"log_time", world.clock.now()}};
    if (by > 0)
        entry.set("name", nameOf(world, by));
    if (to > 0) {
        entry.set("passivity_name", nameOf(world, to));
        entry.set("passivity_member_id", to);
    }
    write("log", entry);
}

void Guild::write(std::string_view name, const Value& entry) const
{
    const Value entries = list(name);
    entries.push(entry);
    // The list is in the order of writing, so place 1 is the oldest. With 200 entries there, the
    // new one makes 201 and the first goes.
    while (entries.size() > longestList)
        entries.removeAt(1);
}

// It counts for him, for the guild, and, if it was today, for the day's boxes.
void Guild::sponsor(const Value& member, int tier, double time) const
{
    // In the order of the tiers, which count from 1: tier 2 reads row 2 of the table and counts in
    // "middle_sponsor_times". Another tier than 1 to 3 must not get here.
    constexpr std::string_view tiers[]{
        "junior_sponsor_times", "middle_sponsor_times", "advanced_sponsor_times"};
    const int experience = table("guild_guild_contribute")[tier]["con_exp"].integer();
    const std::string_view times = tiers[tier - 1];
    member.set(times, member[times].number() + 1);
    member.set("total_sponsor_exp", member["total_sponsor_exp"].number() + experience);
    const std::optional<User> user = world.find(member["member_id"]);
    // A user's gifts stand with the user, those of the others in their member record. person()
    // reads them from the same two places.
    countForWeek(
        user ? user->list("association", "contribution") : begun(member, "contribution", Value::list()), time,
        experience);
    addExperience(experience);
    if (Clock::dayOf(time) != world.clock.today())
        return;
    today().set("exp", today()["exp"].number() + experience);
    begun(today(), "sponsors", Value::list())
        .push(
            {{"sponsor_type", tier}, {"name", nameOf(world, member["member_id"].number())}, {"time", time}});
}

// The highest level asks for nothing more.
void Guild::addExperience(int amount) const
{
    double experience = brief["exp"].number() + amount;
    // What is needed is read anew on each round, since the level has risen in between. If level 1
    // asked for 100 and level 2 for 300, a guild of level 1 with 50 that gets 380 would go from
    // 430 to 330 to 30, and end at level 3 with 30. A level_exp of 0 ends the climb, and
    // experience then just adds up.
    for (double needed; (needed = levelOf(*this)["level_exp"].number()) > 0 && experience >= needed;) {
        experience -= needed;
        brief.set("lv", brief["lv"].number() + 1);
        note("LEVELUP");
    }
    brief.set("exp", experience);
}

Value guilds(World& world)
{
    return begun(world["association"], "asso_brief", Value::list());
}

Guild guildOf(World& world, double number)
{
    return {world, require(find(guilds(world), "association_id", number), Refusal::noSuchGuild)};
}

// Who has a guild's number without being on its list got it from the server's console, or from a test: he is
// a member like any other.
Guild ownGuild(const User& user)
{
    const Guild guild{user.world,
        require(find(guilds(user.world), "association_id", user.info()["guild_id"].number()),
            Refusal::inNoGuild)};
    // He comes in as a plain member. admit can refuse here when the guild is full, so this
    // function may also throw guildIsFull.
    if (!find(guild.list("members"), "member_id", userId(user)))
        guild.admit(userId(user));
    return guild;
}

void close(const Guild& guild)
{
    // people() gives a list of its own, so the loop isn't disturbed when dismiss shortens the
    // stored one.
    for (const Value& member : guild.people("members"))
        guild.dismiss(member["member_id"].number());
    const Value all = guilds(guild.world);
    for (std::size_t place = all.size(); place > 0; --place)
        if (all.at(place).is(guild.brief))
            all.removeAt(place);
    // After this, list() must not be called for the guild any more, or it would begin its records
    // again.
    guild.world["association"]["records"].set(guild.brief["association_id"].text(), {});
    guild.today().clear(); // the next guild may get this number
}

// Relies on deeds coming in the order of time: it drops from the front and stops at the first that
// is young enough. The week is measured back from the new deed, not from now: with a time of
// 700,000 everything up to 95,200 goes.
void countForWeek(const Value& deeds, double time, int amount)
{
    while (!deeds.empty() && deeds.at(1)["time"].number() <= time - week)
        deeds.removeAt(1);
    deeds.push({{"time", time}, {"amount", amount}});
}

}
