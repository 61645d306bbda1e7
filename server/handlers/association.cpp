// Guilds: founding, finding and joining one, its members and their roles, its board and log, and what members
// give for it.
#include <algorithm>
#include <cctype>
#include <cmath>
#include <string>
#include <string_view>

#include "core/messages.h"
#include "core/names.h"
#include "foundation/data/unlock_ids.h"
#include "server/events.h"
#include "server/guilds.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/names.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr double day = 86'400; // seconds
// The first guild gets exactly this number, as foundGuild starts one below it and counts up before
// use. A double holds whole numbers exactly up to 2^53, far above this.
constexpr double firstNumber = 100'200'300'001;
constexpr int byApproval = 1, byAnybody = 2; // values of need_confirm
// Limits the list for a request without a number; a search by number isn't cut off.
constexpr std::size_t mostGuilds = 200;      // in a list; a reply has no room for many more
// needsRoomFor turns the last two into bytes, three for each character; the name's limit goes to
// server::checkName as it stands.
constexpr std::size_t longestName = 7, longestManifesto = 25, longestMessage = 70; // Chinese characters

double idOf(const User& user)
{
    return user.info()["user_id"].number();
}

// The computer's members give once a day, too, each at an hour of his own, unless they have long been away.
// The leaders give most, but of a user's guild only one: else titles would open its boxes. Days on which
// nobody has looked are made up for, but no more than guilds show; those of a new member count from the first
// look.
void letOthersGive(const Guild& guild)
{
    // Gifts fall between 8 and 19 o'clock: the hour is 8 plus the remainder of the member's id
    // divided by 12. An id that ends up with remainder 5 gives at 13.
    constexpr int leadersTier = 3, membersTier = 2, firstHour = 8, hours = 12, daysShown = 7;
    constexpr double longAway = 2 * day;
    const Clock& clock = guild.world.clock;
    const Value members = guild.list("members");
    const Value president = find(members, "position", position::president)["member_id"];
    // Tells which rule for leaders holds. Under a president of the computer's, leaders give at the
    // higher tier without a limit on their number; under a user, one of them does.
    const bool isLedByOne = bool(knownRival(guild.world, president));
    int leaders = 0;
    for (const Value& member : members) {
        const Value id = member["member_id"];
        // This comes before leaders are counted, so one who is long away, or who is a user,
        // doesn't use up the single place for a leading giver.
        if (member["away"].number() > longAway || !knownRival(guild.world, id))
            continue;
        // The count goes up just for leaders of a user's guild, as the other conditions cut the
        // expression short. The first leader in the list's order gets the higher tier and later
        // ones give like members.
        const bool leads = member["position"].integer() > position::member && (isLedByOne || ++leaders == 1);
        const int tier = leads ? leadersTier : membersTier;
        const double hour = firstHour + std::floor(std::fmod(id.number(), hours));
        // Without an earlier gift, yesterday stands in for it, so that the next one is due today.
        const double last = begun(member, "gave_at", Clock::timeOn(clock.today() - 1)).number();
        // If today is day 100 and the last gift was on day 90, this is the later of 91 and 94, so
        // days 94 to 100 are made up for: seven in all. After a gift on day 99 it is 100.
        int next = std::max(Clock::dayOf(last) + 1, clock.today() - daysShown + 1); // day of his next gift
        // Stops at the first gift whose hour hasn't come. Today's is then left for a later look,
        // since gave_at still names the earlier day.
        for (double time; (time = Clock::timeOn(next, hour)) <= double(clock.now()); ++next) {
            // Moving the mark along with each gift keeps the next look from giving for the same
            // day again. The gift is entered with the time at which it was due, not with the time
            // of the look.
            member.set("gave_at", time);
            guild.sponsor(member, tier, time);
        }
    }
}

// The user's own guild, in which he has at least this role. A client that names another one is behind the
// times.
Guild guildAs(const User& user, int position, const Value& request)
{
    // The guild is found through the user, and the request's id is just compared with it. A
    // request without an id is accepted.
    const Guild guild = ownGuild(user);
    require(!request.has("association_id") || request["association_id"] == guild.brief["association_id"],
        Refusal::inNoGuild);
    // Roles are compared as numbers, so a higher one may do whatever a lower one may.
    require(guild.member(idOf(user))["position"].integer() >= position, Refusal::guildLeadersOnly);
    // Done after the checks and before the guild is handed out, so that callers which show
    // members, log or sponsorship include the gifts that have fallen due.
    letOthersGive(guild);
    return guild;
}

// --- finding, founding, joining and leaving

// What one member writes all others load. A Chinese character takes three bytes.
void needsRoomFor(const Value& text, std::size_t longest)
{
    // Counts bytes, not characters: a limit of 25 allows 75 bytes, which is 25 Chinese characters
    // or 75 Latin letters.
    require(text.text().size() <= 3 * longest, Refusal::badRequest);
}

// Who names none is told of all, as far as there is room. For a number that no guild has the list is empty.
Value findGuilds(const User& user, const Value& request)
{
    const Value number = request["association_id"], found = Value::list();
    for (const Value& brief : guilds(user.world))
        if (number ? brief["association_id"] == number : found.size() < mostGuilds) {
            const Guild guild(user.world, brief);
            // Gifts are brought up to date just for guilds that go into the reply, before they are
            // told.
            letOthersGive(guild);
            found.push(guild.told());
        }
    return {{"asso_brief", found}};
}

// Shared by founding and applying, so that both obey the same conditions. Whoever quit at second
// 1,000,000 is free again from second 1,086,400 on.
void needsFreedom(const User& user)
{
    user.needsUnlocked(unlock_ids::guilds);
    require(user.info()["guild_id"].number() <= 0, Refusal::inGuildAlready);
    const Value left = user["association"]["left"];
    require(!left || user.now() >= left.number() + day, Refusal::leftGuildToday);
}

bool holds(std::string_view text, std::string_view word)
{
    // The bytes are taken as unsigned because std::tolower is undefined for negative values, which
    // the bytes of Chinese characters can be where char is signed. An empty word gives an empty
    // match and so counts as not held.
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    return !std::ranges::search(text, word, isSame).empty();
}

void checkName(const User& user, const Value& guild, const std::string& name)
{
    // The qualification is needed: in here the plain name finds this function, which hides the one
    // of the enclosing namespace.
    server::checkName(name, longestName);
    // The guild itself is left out, so that it can send its present name again along with other
    // changes. A guild that is being founded isn't in the list yet and is compared with all that
    // are.
    for (const Value& other : guilds(user.world))
        require(other.is(guild) || other["name"] != Value(name), Refusal::guildNameIsTaken);
    // Words of a single byte are passed over; one letter would otherwise forbid whatever name
    // contains it.
    for (const Value& word : table("censor")["FORBIDDEN"]["TEXT"])
        require(word.text().size() <= 1 || !holds(name, word.text()), Refusal::guildNameIsForbidden);
}

// Only the fields that the request has are changed.
void setTerms(const User& user, const Value& guild, const Value& request)
{
    // The checks use the name without blanks, and the same form is stored further down, so what
    // was compared is what others will see.
    const std::string name = names::withoutBlanks(request["name"].text());
    if (request.has("name"))
        checkName(user, guild, name);
    needsRoomFor(request["manifesto"], longestManifesto);
    if (request.has("need_confirm")) {
        const int mode = request["need_confirm"].integer();
        require(mode == byApproval || mode == byAnybody, Refusal::badRequest);
    }
    if (request.has("min_lv")) {
        const Value offered = table("guild_create")["guild_pre"]["value"], level = request["min_lv"];
        // The level that the guild has now is accepted even when the table doesn't offer it, so a
        // client may send back unchanged terms.
        require(
            level == guild["need_lv"] || std::find(offered.begin(), offered.end(), level) != offered.end(),
            Refusal::badRequest);
        // The first change comes after the last check, so a refused request leaves the guild's
        // terms as they were. A new check belongs above this line.
        guild.set("need_lv", level);
    }
    if (request.has("name"))
        guild.set("name", name);
    for (const std::string_view field :
        {"logo_id", "background_id", "outline_id", "need_confirm", "manifesto"})
        if (request.has(field))
            guild.set(field, request[field]);
}

// Some of those from the file who are in no guild yet apply to a new one, so that a user who plays alone has
// somebody to decide on.
void attractOthers(const Guild& guild)
{
    // The number of applicants is read anew for each rival, as every application adds to it.
    // Looking through all guilds for a membership is the costly part and so is tested last.
    constexpr std::size_t mostApplicants = 4;
    const auto isMember = [&](double id) {
        const Value all = guilds(guild.world);
        return std::any_of(all.begin(), all.end(), [&](const Value& brief) {
            return bool(find(Guild(guild.world, brief).list("members"), "member_id", id));
        });
    };
    for (const Value& rival : guild.world["rival"]["list"])
        if (guild.list("applicants").size() < mostApplicants
            && rival["level"].number() >= guild.brief["need_lv"].number()
            && !isMember(rival["user_id"].number()))
            guild.apply(rival["user_id"].number());
}

Value foundGuild(const User& user, const Value& request)
{
    needsFreedom(user);
    // Takes the highest of the recorded number and those of the existing guilds, then adds one.
    // With ...005 recorded and a guild ...007, the new one is ...008. The record keeps the number
    // of a dissolved guild from coming back.
    const Value shared
        = user.world["association"]; // a number isn't given twice, whoever has dissolved his guild
    double number = shared["last_number"].number(firstNumber - 1);
    for (const Value& other : guilds(user.world))
        number = std::max(number, other["association_id"].number());
    shared.set("last_number", ++number);
    const Value brief{{"association_id", number}, {"lv", 1}, {"exp", 0}};
    // setTerms leaves a missing name alone, as changes need not have one, so founding has to ask
    // for it here.
    require(request.has("name"), Refusal::nameIsEmpty);
    setTerms(user, brief, request);
    // Paid after the terms are checked, so a bad name costs nothing, and before the guild joins
    // the list, so it isn't there for others without being paid for.
    user.pay(id::diamonds, table("guild_create")["guild_value"]["value"].at(1).integer());

    guilds(user.world).push(brief);
    const Guild guild(user.world, brief);
    // Admission comes first, because promote needs the member's record that it creates.
    guild.admit(idOf(user), position::president);
    guild.promote(guild.member(idOf(user)), position::president);
    guild.note("CREATE", idOf(user));
    if (brief["need_confirm"].integer() == byApproval)
        attractOthers(guild);
    return {{"association_id", brief["association_id"]}};
}

// The level and the free place are checked in both modes. With approval the user is put among the
// applicants and decision may take it from there; with another mode he is a member at once.
Value apply(const User& user, const Value& request)
{
    needsFreedom(user);
    const Guild guild = guildOf(user.world, request["association_id"].number());
    require(user.info()["level"].number() >= guild.brief["need_lv"].number(), Refusal::guildNeedsUserLevel);
    require(!guild.isFull(), Refusal::guildIsFull);
    if (guild.brief["need_confirm"].integer() == byApproval) {
        guild.apply(idOf(user));
        // There is one time for all his applications, so applying to another guild restarts the
        // wait for the earlier ones, too.
        user["association"].set("applied", user.world.clock.now());
        return {};
    }
    guild.admit(idOf(user));
    guild.note("JOIN", idOf(user));
    return {};
}

Value quit(const User& user, const Value&)
{
    const Guild guild = ownGuild(user);
    // A president has to hand over his role through changeRole first, or dissolve the guild once
    // he is alone in it.
    require(guild.member(idOf(user))["position"].integer() < position::president, Refusal::leaderMayNotLeave);
    guild.note("QUIT", idOf(user));
    guild.dismiss(idOf(user));
    // needsFreedom counts the day of waiting from here.
    user["association"].set("left", user.world.clock.now());
    return {};
}

Value dissolve(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::president, request);
    // As the caller is a member himself, a count of one means that nobody else is left.
    require(guild.list("members").size() == 1, Refusal::guildHasMembers);
    close(guild);
    return {};
}

Value change(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::president, request);
    setTerms(user, guild.brief, request);
    // Noted whenever the request carries a manifesto, even one with the same words. Other changed
    // terms leave no entry.
    if (request.has("manifesto"))
        guild.note("NOTICE", idOf(user));
    return {{"result", 1}};
}

// --- members and applicants

Value showMembers(const User& user, const Value& request)
{
    return {{"association_player", guildAs(user, position::member, request).people("members")}};
}

Value showApplicants(const User& user, const Value& request)
{
    return {{"association_player", guildAs(user, position::officer, request).people("applicants")}};
}

// The computer's people read no mails.
void write(const Guild& guild, double id, int mail)
{
    if (const std::optional<User> user = guild.world.find(id))
        sendMail(*user, mail, {guild.brief["name"]});
}

Value agree(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::officer, request);
    const double id = messages::number64(request["user_id"]);
    guild.applicant(id);
    guild.admit(id);
    guild.note("AGREE", idOf(user), id);
    write(guild, id, mail_ids::guildAdmits);
    return {{"result", 1}};
}

Value refuse(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::officer, request);
    const double id = messages::number64(request["user_id"]);
    guild.applicant(id);
    guild.refuse(id);
    write(guild, id, mail_ids::guildRefuses);
    return {{"result", 1}};
}

// Where one of the computer's people presides, he lets in whoever applies, but takes his time.
const Happening decision{[](const User& user) {
    // Somebody who applied at second 1,000 is looked at from second 1,600 on. Until then, and
    // without an application, the check ends before any guild is searched.
    constexpr double reflection = 600; // seconds
    const Value applied = user["association"]["applied"];
    if (!applied || user.now() < applied.number() + reflection)
        return;
    bool isWaiting = false;
    for (const Value& brief : guilds(user.world)) {
        const Guild guild(user.world, brief);
        const double president = brief["president_id"].number();
        if (!find(guild.list("applicants"), "member_id", idOf(user)))
            continue;
        // Set before the next test, so that an application to a full guild, or to one that a user
        // leads, keeps the mark alive. The former may get a free place, and the latter may change
        // its president.
        isWaiting = true;
        if (guild.isFull() || user.world.find(president))
            continue;
        guild.admit(idOf(user));
        guild.note("AGREE", president, idOf(user));
        // One admission ends the search, so that he doesn't enter a second guild in the same run.
        // The mark stays for now; a later run that finds him among no applicants clears it.
        return write(guild, idOf(user), mail_ids::guildAdmits);
    }
    if (!isWaiting) // else this would look through all guilds each second for ever
        user["association"].set("applied", {});
}};

// The presidency is handed over: there is one at any time. The computer's members would never give it back.
Value changeRole(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::president, request);
    const double id = messages::number64(request["user_id"]);
    // Both records are fetched before any role changes, as the president's own is needed again for
    // the handover.
    const Value member = guild.member(id), own = guild.member(idOf(user));
    const int role = request["operation_type"].integer();
    // The bounds also protect the index into events below. Changing oneself is refused, because a
    // president who stepped down this way would leave the guild without one.
    require(role >= position::member && role <= position::president && !member.is(own), Refusal::badRequest);
    require(role < position::president || user.world.find(id), Refusal::memberWontPreside);
    guild.promote(member, role);
    // The old president becomes a plain member, not an officer, in the same request that raises
    // the new one, so there aren't two afterwards.
    if (role == position::president)
        guild.promote(own, position::member);
    constexpr std::string_view events[]{"DEMOTE", "PROMOTE", "TRANSFER"};
    // Relies on the roles being numbered from 1 to 3: role 1 is noted as DEMOTE, 2 as PROMOTE and
    // 3 as TRANSFER.
    guild.note(events[role - 1], idOf(user), id);
    return {{"result", 1}};
}

Value removeMember(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::officer, request);
    const int own = guild.member(idOf(user))["position"].integer();
    for (const Value& each : request["user_id"]) {
        const double id = messages::number64(each);
        // The comparison is strict, so officers can't remove each other or the president, and
        // nobody can remove himself. It is made for each id of the request, just before that
        // member goes.
        require(guild.member(id)["position"].integer() < own, Refusal::guildLeadersOnly);
        guild.note("KICK", idOf(user), id);
        guild.dismiss(id);
        write(guild, id, mail_ids::guildDismisses);
    }
    return {{"result", 1}};
}

// --- the log and the board

Value showLog(const User& user, const Value& request)
{
    return {{"association_log", guildAs(user, position::member, request).list("log")}};
}

Value showMessages(const User& user, const Value& request)
{
    return {{"message", guildAs(user, position::member, request).list("messages")}};
}

Value leaveMessage(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::member, request);
    require(!request["content"].text().empty(), Refusal::badRequest);
    needsRoomFor(request["content"], longestMessage);
    guild.write("messages",
        {{"name", user.info()["user_name"]}, {"leave_message", request["content"]},
            {"leave_message_time", user.world.clock.now()}, {"player_lv", user.info()["level"]}});
    return {{"result", 1}};
}

// --- sponsorship

Value sponsorship(const User& user, const Guild& guild)
{
    // Times and boxes belong to the user's day, the log to the guild's. If nobody has given today,
    // the log starts as an empty list.
    return {{"sponsor_times", user.today()["guild_sponsorships"].integer()},
        {"sponsor_log", begun(guild.today(), "sponsors", Value::list())},
        {"is_get", user.today()["guild_boxes"].integer()}, {"brief", guild.told()}};
}

Value showSponsorship(const User& user, const Value& request)
{
    return sponsorship(user, guildAs(user, position::member, request));
}

Value sponsor(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::member, request);
    const int tier = request["sponsor_id"].integer();
    const Value terms = require(table("guild_guild_contribute")[tier], Refusal::badRequest);
    // One gift a day, whatever its tier. This and the VIP level are checked before the price is
    // taken.
    require(user.today()["guild_sponsorships"].integer() == 0, Refusal::sponsoredToday);
    require(user.info()["vip_level"].number() >= terms["con_pre"].number(), Refusal::vipLevelTooLow);
    user.pay(terms["con_type"].integer(), terms["con_num"].integer());
    user.give(id::guildCoins, terms["guild_coin"].integer());
    user.today().set("guild_sponsorships", 1);

    // The computer's members give through the same call in letOthersGive, so a change to what it
    // does affects both kinds of gifts.
    guild.sponsor(guild.member(idOf(user)), tier, user.now());
    guild.note("SPONSOR", idOf(user));
    // Built after the gift is entered, so the reply already shows it and the user's new count.
    return sponsorship(user, guild);
}

Value openBox(const User& user, const Value& request)
{
    const Guild guild = guildAs(user, position::member, request);
    const int box = request["box_id"].integer();
    const Value gift = require(table("guild_gift")[box], Refusal::badRequest);
    // What the guild has gathered today is compared, not spent, so one member's opening doesn't
    // take a box from the others. The marks are kept in the user's own day.
    require(guild.today()["exp"].number() >= gift["cost"].number(), Refusal::notEnoughSponsorship);
    markTaken(user.today(), "guild_boxes", box);
    return {{"data_list", user.give(amounts(gift["item"], gift["number"]))},
        {"is_get", user.today()["guild_boxes"]}};
}

// The rank of sponsors and the list of members share showMembers, so a change to its reply reaches
// both requests.
const Handlers handlers{
    {"association.FindAssociationReq", findGuilds},
    {"association.CreateAssociationReq", foundGuild},
    {"association.ApplyToAssociationReq", apply},
    {"association.QuitAssociationReq", quit},
    {"association.DeleteAssociationReq", dissolve},
    {"association.SetAssociationReq", change},
    {"association.GetAssociationReq", showMembers},
    {"association.GetApplyListMessageReq", showApplicants},
    {"association.AgreeJoinAssociationReq", agree},
    {"association.RefuseJoinAssociationReq", refuse},
    {"association.SetAssociationPerReq", changeRole},
    {"association.DeletePlayerReq", removeMember},
    {"association.GetAssociationLogReq", showLog},
    {"association.GetLeaveMessageListReq", showMessages},
    {"association.LeaveMessageReq", leaveMessage},
    {"association.GetSponsorTimesReq", showSponsorship},
    {"association.SponsorAssociationReq", sponsor},
    {"association.GetSponsorBoxReq", openBox},
    {"association.GetSponsorRankReq", showMembers},
};

}

}
