// The snatch for pieces of god equipment: matches against those who hold one.
#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <string>

#include "core/messages.h"
#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/ids.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

// Lets a user fight for a piece he lacks, and lets others, the computer's clubs included, take
// spare pieces from him. searchPiece stores the targets and the wanted piece in the healthcenter
// record, and snatch works from these, so a search has to come first. A won match alone isn't
// enough: the chance shown with the target must also come true. Shields, kept as protect_end_time,
// block attacks from users and clubs alike, while tickets add to the day's tries. When all pieces
// of a set are held, compose trades them for the equipment.
constexpr std::array chances{10, 30, 50, 80}; // percent, of winning the piece along with the match
// Must not exceed the number of chances, from which searchPiece subtracts the users found.
constexpr std::size_t mostUsers = 2; // among those who are found; the others are the computer's clubs
using id::silverShield, id::goldenShield;
constexpr int secondsInHour = 3600;
constexpr double snatchersFrom = 10, snatchersUntil = 22; // hours in which the computer's clubs come by

int parameter(const std::string& name)
{
    return table("god_parameter")[name]["value"].integer();
}

int snatchesLeft(const User& user)
{
    const Value today = user.today();
    // With 5 free tries, one used ticket worth 3 and 6 snatches made, 2 are left. All counts are
    // the day's own, so nothing carries over.
    return parameter("free_tries") + today["tickets_used"].integer() * parameter("ticket_tries")
        - today["snatches"].integer();
}

bool isShielded(const User& user)
{
    return user["healthcenter"]["protect_end_time"].number() > user.now();
}

// Nobody loses his last one of a kind.
bool canLose(const User& user, int piece)
{
    return user.count(piece) > 1 && !isShielded(user);
}

void lose(const User& owner, int piece, const Value& snatcher)
{
    // Takes the piece without asking whether he can spare it, so callers check canLose first.
    owner.pay(piece, 1);
    sendMail(owner, mail_ids::pieceSnatched, {snatcher["user_name"], table("god_component")[piece]["name"]});
}

// One of the computer's clubs is after a piece that the user can spare.
void meetSnatcher(const User& user)
{
    const Value spare = Value::list();
    for (const Value& piece : user.list("healthcenter", "god_equip_list"))
        if (canLose(user, piece["piece_id"].integer()))
            spare.push(piece["piece_id"]);
    // Without a spare piece, or under a shield, no match is played at all.
    if (spare.empty())
        return;
    const Value club = anyRivals(user.world, 1).at(1);
    const Value attackers = rival(user.world, club["user_id"]).team;
    // The club attacks, so a won score means that the user has lost. Which of the spare pieces
    // goes is left to chance.
    if (decideMatch(user.world, attackers, ownTeam(user, "kTeamDefend")).score.won())
        lose(user, user.world.oneOf(spare).integer(), club);
}

// One comes by each day, nobody knows when, for the first time when the user has had the snatch for a night.
// Where no server ran at that time, it happens before the user can do anything: so his shield is still the
// one that he had then.
const Happening snatcherComes{[](const User& user) {
    // Zero for a user who has no time set yet. Then this run only sets one.
    const double due = user.records["healthcenter"]["snatcher_comes"].number();
    if (user.now() < due || !user.hasUnlocked(unlock_ids::snatch))
        return;
    const Value centre = user["healthcenter"];
    // Tomorrow if this is the first time or the visit was due today, but today if it was due on an
    // earlier day. Several missed days thus bring one visit for the old time, not one for each.
    const int today = user.world.clock.today(),
              next = due > 0 && Clock::dayOf(due) < today ? today : today + 1;
    // The draw picks a point between the two hours: 0.5 gives 16 o'clock.
    centre.set("snatcher_comes",
        Clock::timeOn(next, std::lerp(snatchersFrom, snatchersUntil, user.world.chance.random())));
    // What counts is whether the shield had run out by the due time. As that lies in the past,
    // canLose finds no shield either.
    if (due > 0 && centre["protect_end_time"].number() <= due)
        meetSnatcher(user);
}};

Value showPieces(const User& user, const Value&)
{
    const Value held = Value::list();
    // The list can hold entries for pieces of which none is left, and these aren't shown.
    for (const Value& piece : user.list("healthcenter", "god_equip_list"))
        if (piece["piece_num"].number() > 0)
            held.push(piece);
    return {{"buy_count", user.today()["tickets_bought"].integer()}, {"search_count", snatchesLeft(user)},
        {"god_equip_list", held}, {"protect_end_time", user["healthcenter"]["protect_end_time"].number()}};
}

Value searchPiece(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::snatch);
    const int piece = request["piece_id"].integer();
    require(bool(table("god_component")[piece]), Refusal::badRequest);
    // Only a piece he has none of can be sought.
    require(user.count(piece) == 0, Refusal::hasGodPieceAlready);
    const Value targets = Value::list();
    const auto add = [&](const Value& info, bool isRobot) {
        // The chance follows from the place in the list: the first target gets 10 percent, the
        // fourth 80. Users are added before the clubs, so they get the lower chances.
        targets.push(
            {{"user_info", info}, {"success_rate", chances.at(targets.size())}, {"robot_flag", isRobot}});
    };
    for (const User& owner :
        anyOthers(user, mostUsers, [=](const User& other) { return canLose(other, piece); }))
        add(publicInfo(owner), false);
    for (const Value& club : anyRivals(user.world, chances.size() - targets.size()))
        add(club, true);
    // snatch reads the chance and the piece from here and takes only the target's id from the
    // request. Both stay until the next search replaces them.
    user["healthcenter"].set("owners", targets);
    user["healthcenter"].set("wanted_piece", piece);
    return {{"target_info_vec", targets}};
}

// Who attacks another user gives up his own shield.
void turnOn(const User& user, const User& owner, int piece)
{
    // Things may have changed since the search, so the owner's shield and spare piece are checked
    // again. The attacker's own shield falls only after both checks.
    require(!isShielded(owner), Refusal::opponentHasShield);
    require(canLose(owner, piece), Refusal::opponentHasLostPiece);
    user["healthcenter"].set("protect_end_time", 0);
}

Value snatch(const User& user, const Value& request)
{
    const Value chosen = foundTarget(user.list("healthcenter", "owners"), request["user_id"]);
    const int piece = user["healthcenter"]["wanted_piece"].integer();
    require(snatchesLeft(user) > 0, Refusal::noSnatchesLeft);
    const std::optional<User> owner = user.world.find(request["user_id"]);
    if (owner)
        turnOn(user, *owner, piece);
    // Counted after the checks and before the match, so a refused attack costs no try but a lost
    // match does.
    user.today().set("snatches", user.today()["snatches"].integer() + 1);
    const Decided match = decideMatch(user.world, ownTeam(user), rival(user.world, request["user_id"]).team);
    Winnings won;
    // Luck is drawn only after a won match. A club as the opponent has no piece taken from it,
    // while a user loses his.
    if (match.score.won() && isLucky(user.world, chosen["success_rate"])) {
        won.add(piece);
        if (owner)
            lose(*owner, piece, user.info());
    }
    const Value reply{{"battle_report", match.report}, {"items", user.giveWhatFits(won.items)}};
    // The box comes with the won match, also when the piece itself was missed.
    if (match.score.won())
        reply.set("item_info", rewardBox(user));
    return reply;
}

Value buyTicket(const User& user, const Value&)
{
    const int ticket = parameter("god_ticket");
    // Counts towards the number that showPieces tells as buy_count. The ticket adds no tries until
    // useTicket spends it.
    user.buyToday("tickets_bought", user.vipAllows("god_parameter"), "diamond_buying_god_parameter_buying");
    user.give(ticket, 1);
    return {{"item_id", ticket}, {"item_num", user.count(ticket)}};
}

Value useTicket(const User& user, const Value&)
{
    const int ticket = parameter("god_ticket");
    user.pay(ticket, 1);
    // Has to be raised before the answer is built, as snatchesLeft reads it.
    user.today().set("tickets_used", user.today()["tickets_used"].integer() + 1);
    return {{"item_id", ticket}, {"item_num", user.count(ticket)}, {"search_count", snatchesLeft(user)}};
}

// What the table says of a shield.
int ofShield(const Value& item, const std::string& column)
{
    require(item == Value(silverShield) || item == Value(goldenShield), Refusal::noSuchItem);
    // The silver shield has the rows ending in _1, the golden one those in _2: protection_time
    // becomes protection_time_1 for silver.
    return parameter(column + (item == Value(silverShield) ? "_1" : "_2"));
}

Value buyShield(const User& user, const Value& request)
{
    // Looking up the price also refuses any item that isn't one of the two shields, before
    // anything is given.
    user.pay(id::diamonds, ofShield(request["item_id"], "protection_cost"));
    user.give(request["item_id"].integer(), 1);
    return Value::record();
}

Value useShield(const User& user, const Value& request)
{
    const int hours = ofShield(request["item_id"], "protection_time");
    user.pay(request["item_id"].integer(), 1, Refusal::shieldFailed);
    // A new shield is added to one that still runs: with 2 hours left, one of 8 hours gives 10.
    // After the old one has ended, it counts from now.
    const double begin = std::max(user.now(), user["healthcenter"]["protect_end_time"].number());
    user["healthcenter"].set("protect_end_time", begin + hours * secondsInHour);
    return {{"protect_end_time", user["healthcenter"]["protect_end_time"]}};
}

Value compose(const User& user, const Value& request)
{
    // The column lists the pieces, separated by commas. Equipment without such a list can't be
    // composed.
    const std::string pieces = table("equip")[request["god_equip_id"]]["relation"].text();
    require(!pieces.empty(), Refusal::noSuchEquipment);
    // Asked before the pieces are taken, so they aren't spent on something for which there is no
    // room.
    user.needsRoom(request["god_equip_id"].integer(), 1);
    // One of each entry is taken, even the last one he has: the rule of canLose holds for snatches
    // only.
    for (const std::string_view piece : text::split(pieces, ","))
        user.pay(Value(piece).integer(), 1);
    user.give(request["god_equip_id"].integer(), 1);
    return {{"equip_id", request["god_equip_id"]}};
}

const Handlers handlers{
    {"healthcenter.GodEquipCenterInfoReq", showPieces},
    {"healthcenter.GodEquipSearchTargetReq", searchPiece},
    {"healthcenter.GodEquipChallengeTargetReq", snatch},
    {"healthcenter.GodEquipBuyTicketReq", buyTicket},
    {"healthcenter.GodEquipUseTicketReq", useTicket},
    {"healthcenter.GodEquipBuyProtectionReq", buyShield},
    {"healthcenter.GodEquipUseProtectionReq", useShield},
    {"healthcenter.GodEquipComposeReq", compose},
};

}

}
