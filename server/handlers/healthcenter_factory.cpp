// The drink factory: its machines fill a store, which the user empties now and then, and which others rob.
#include <algorithm>
#include <cmath>

#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

// Keeps a store of drinks that fills with time but is only brought up to date when somebody looks:
// factoryOf adds what has been made since counted_at and writes it back. Whatever reads the stock
// or changes the speed therefore goes through it first. Collecting and robberies both take from
// this store, and each has its own waiting time in the same record. For a robbery, search leaves a
// list of targets for challenge, setOut checks and starts the pause, and rob decides the match and
// moves the drinks, which also changes the record of a robbed user.
constexpr double hour = 3600;

// In diamonds: a search, collecting at once, and the end of the wait between robberies, which costs more the
// longer it would last.
constexpr int searchPrice = 5, pricePerMinute = 2;
// Only full steps count: a wait of 600 seconds costs 10 + 600 / 300 * 5 = 20 diamonds, one of 299
// seconds just 10.
constexpr int firstCooldownPrice = 10, cooldownStep = 300, pricePerStep = 5;

constexpr int cooldown = 600;                     // seconds between robberies
constexpr int truce = 2 * 3600;                   // seconds of peace for who has been robbed
constexpr int robbedShare = 4;                    // one drink in so many goes with the robber
constexpr std::size_t found = 3;                  // by a search
// Must not exceed found, because search subtracts the number of users from it and the result is
// unsigned.
constexpr std::size_t mostUsers = 2;              // among them; the others are the computer's clubs
constexpr int fewestDrinks = 10, mostDrinks = 50; // which those have

// --- the machines and what they make

Value base() // what doesn't depend on the factory's level
{
    // The first row carries the shared columns, such as receive and rec_cd, while the size of the
    // store is read from the row of the factory's own level.
    return table("drink_factory")[1];
}

Value modelOf(const Value& machine)
{
    return table("material")[machine["level"]];
}

int perHour(const Value& machines)
{
    int drinks = 0;
    for (const Value& machine : machines)
        drinks += modelOf(machine)["produce"].integer();
    return drinks;
}

// With all that has been made until now. What is half done goes on.
Value factoryOf(const User& user)
{
    const Value factory = user["healthcenter"]["factory"];
    const double stock = factory["current_goods_num"].number();
    // A factory that has never been counted starts now, and a counted_at in the future counts as
    // now, so the elapsed time can't be negative.
    const double since = std::min(user.now(), factory["counted_at"].number(user.now()));
    const double room = std::max(0.0, table("drink_factory")[factory["level"]]["stock"].number() - stock);
    const int speed = perHour(factory["machine_vec"]);
    // Only whole drinks are added. At 12 per hour, 700 seconds make 2.33 drinks, so 2.
    const double made = std::floor((user.now() - since) * speed / hour);
    // A full store or a factory without speed makes nothing, so time spent that way must not be
    // saved up for later. Testing the speed here also keeps the division below from being one by
    // zero.
    const bool isResting = speed == 0 || made >= room;
    factory.set("current_goods_num", stock + std::min(made, room));
    // Moves on only by the time which the whole drinks took: in the example above by 600 seconds,
    // so that the other 100 count towards the next drink. Setting it to the present instead would
    // lose them at each look.
    factory.set("counted_at", isResting ? user.now() : since + made * hour / speed);
    return factory;
}

bool isProtected(const User& user)
{
    return user["healthcenter"]["factory"]["protected_until"].number() > user.now();
}

Value tell(const User& user)
{
    const Value factory = factoryOf(user);
    // Sent as seconds that remain, unlike the two next_ times, which are sent as points in time.
    const double protection = factory["protected_until"].number() - user.now();
    return {
        {"healthcenter_info",
            {{"level", factory["level"]}, {"protect_time", std::max(0.0, protection)},
                {"current_goods_num", factory["current_goods_num"]}, {"machine_vec", factory["machine_vec"]},
                {"next_receive_time", factory["next_receive_time"].number()},
                {"next_challenge_time", factory["next_challenge_time"].number()}}},
        {"search_consume", searchPrice}};
}

// Each machine has made its share of the drinks, and better machines make better ones.
void giveDrinks(const User& user, const Value& machines, int drinks)
{
    int speed = perHour(machines);
    for (const Value& machine : machines) {
        const Value model = modelOf(machine);
        // Divides what is left by the speed that is left, so rounding loses nothing: 10 drinks
        // from three equal machines become 10 / 3 = 3, then 7 / 2 = 3, then 4 / 1 = 4. The last
        // machine takes the whole rest.
        const int share = drinks * model["produce"].integer() / speed;
        user.give(model["item"].integer(), share);
        drinks -= share;
        speed -= model["produce"].integer();
    }
}

Value collect(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::drinkFactory);
    const Value factory = factoryOf(user), machines = factory["machine_vec"];
    const int stock = factory["current_goods_num"].integer();
    require(stock > 0, Refusal::drinksAreNotReady);
    const double wait = factory["next_receive_time"].number() - user.now();
    if (wait > 0) {
        require(request["get_goods_way"] == Value("ByDiamond"), Refusal::drinksAreNotReady);
        // A minute that has begun is paid in full: 61 seconds are 2 minutes and cost 4 diamonds.
        user.pay(id::diamonds, int(std::ceil(wait / 60)) * pricePerMinute);
    }
    // One visit takes at most a fixed number for each machine. What is above that stays in the
    // store for the next time.
    const int drinks = std::min(stock, int(machines.size()) * base()["receive"].integer());
    giveDrinks(user, machines, drinks);
    factory.set("current_goods_num", stock - drinks);
    factory.set("next_receive_time", user.now() + base()["rec_cd"].number());
    return tell(user);
}

Value endWait(const User& user, const Value&)
{
    const Value factory = factoryOf(user);
    // One fixed price however long the wait, where collect charges by the minute. If the wait is
    // over already, nothing is paid.
    if (factory["next_receive_time"].number() > user.now())
        user.pay(id::diamonds, base()["cost"].integer());
    factory.set("next_receive_time", 0);
    return Value::record();
}

Value upgrade(const User& user, const Value& request)
{
    // The client counts machines from 0, the list from 1. Going through factoryOf matters here: it
    // settles the drinks made so far at the old speed, before the new level changes it.
    const Value machine = factoryOf(user)["machine_vec"].at(std::size_t(request["index"].integer()) + 1);
    require(bool(machine), Refusal::badRequest);
    require(machine["level"].number() < base()["material_max"].number(), Refusal::machineLevelIsHighest);
    // The price stands in the row of the present level, so it has to be read before the level
    // rises.
    user.pay(id::gold, modelOf(machine)["gold"].integer());
    machine.set("level", machine["level"].integer() + 1);
    return tell(user);
}

Value unlock(const User& user, const Value&)
{
    // The row for the next machine is found by how many there are: with two machines it is row 3.
    // Where the table ends, there is nothing more to unlock. The drinks are settled first here
    // too, as a new machine raises the speed.
    const Value machines = factoryOf(user)["machine_vec"], next = table("mater_num")[machines.size() + 1];
    require(bool(next), Refusal::noMachineToUnlock);
    user.pay(id::diamonds, next["diamond"].integer());
    machines.push({{"level", 1}});
    return tell(user);
}

// --- robberies

bool canBeRobbed(const User& user)
{
    // Also brings the stock of the user it is asked about up to date, so an empty store that has
    // made a drink since then counts as filled.
    return user.hasUnlocked(unlock_ids::robbingDrinks) && !isProtected(user)
        && factoryOf(user)["current_goods_num"].number() > 0;
}

PastMatches attacks(const User& user)
{
    return {user, "healthcenter", "attacks"};
}

PastMatches defences(const User& user)
{
    return {user, "healthcenter", "defences"};
}

int loot(const Decided& match, int stock)
{
    // Rounded up, so that a win over a store with anything in it brings at least one drink: 1
    // gives 1, and 10 gives 13 / 4 = 3. It can't exceed the stock.
    return match.score.won() ? (stock + robbedShare - 1) / robbedShare : 0;
}

// Answers what the robber takes with him.
int beRobbed(const User& owner, const Value& robber, const Decided& match)
{
    const Value factory = factoryOf(owner);
    const int stock = factory["current_goods_num"].integer(), drinks = loot(match, stock);
    // The score is seen from the robber's side, so his win is the owner's loss. The owner's own
    // record below gets the opposite.
    const bool lost = match.score.won();
    factory.set("current_goods_num", stock - drinks);
    if (lost) {
        // Peace follows only a lost match. An owner who has held his store can be attacked again
        // at once.
        factory.set("protected_until", owner.now() + truce);
        sendMail(owner, mail_ids::drinksRobbed, {robber["user_name"], drinks});
    }
    // The flag lets avenge answer this robbery once, and is set only if the robber has won.
    defences(owner).remember({{"battle_record_info", battleRecord(owner.world, robber, !lost)},
                                 {"rob_num", drinks}, {"avenge_flag", lost}},
        match);
    return drinks;
}

// One of the computer's clubs comes by once a day.
void awaitRobber(const User& user)
{
    if (user.today()["robbed"] || !canBeRobbed(user))
        return;
    // Set only once a robber really comes. If the store was empty or protected earlier in the day,
    // a later look can still bring him.
    user.today().set("robbed", true);
    const Value robber = anyRivals(user.world, 1).at(1);
    beRobbed(user, robber,
        decideMatch(user.world, rival(user.world, robber["user_id"]).team, ownTeam(user, "kTeamDefend")));
}

Value rob(const User& user, const Value& ownerId, int stock)
{
    const Rival other = rival(user.world, ownerId);
    const Decided match = decideMatch(user.world, ownTeam(user), other.team);
    const std::optional<User> owner = user.world.find(ownerId);
    // A user loses from what his store holds now, whatever the search had shown. A computer's club
    // has no store, so the number handed in counts instead.
    const int drinks = owner ? beRobbed(*owner, publicInfo(user), match) : loot(match, stock);
    // The robber gets the drink of the lowest machine level, whichever machines made it.
    user.give(table("material")[1]["item"].integer(), drinks);
    attacks(user).remember({{"battle_record_info", battleRecord(user.world, other.info, match.score.won())},
                               {"rob_num", drinks}},
        match);
    return {{"battle_report", match.report}, {"energy_bottle_num", drinks}};
}

double secondsToWait(const User& user)
{
    // Never below zero, so callers can compare with 0 to learn whether the pause is over.
    return std::max(0.0, user["healthcenter"]["factory"]["next_challenge_time"].number() - user.now());
}

// Who looks for others gives up his own protection.
Value search(const User& user, const Value&)
{
    user.needsUnlocked(unlock_ids::robbingDrinks);
    require(secondsToWait(user) == 0, Refusal::challengeIsCoolingDown);
    user.pay(id::diamonds, searchPrice);
    const Value targets = Value::list();
    for (const User& owner : anyOthers(user, mostUsers, canBeRobbed))
        targets.push(
            {{"user_info", publicInfo(owner)}, {"goods_num", factoryOf(owner)["current_goods_num"]}});
    // Clubs fill the places for which no user was found. The number is worked out once, before the
    // loop adds to the list.
    for (const Value& club : equalRivals(user, found - targets.size()))
        targets.push(
            {{"user_info", club}, {"goods_num", user.world.chance.random(fewestDrinks, mostDrinks)}});
    // Kept for challenge, which looks up there whom the user may attack and how many drinks a club
    // was said to have.
    user["healthcenter"].set("factories", targets);
    user["healthcenter"]["factory"].set("protected_until", 0);
    return {{"target_info_vec", targets}};
}

Value showSearch(const User& user, const Value&)
{
    return {{"search_consume", searchPrice},
        {"challenge_cd_time", user["healthcenter"]["factory"]["next_challenge_time"].number()}};
}

// Nobody robs without a pause, nor somebody who has just been robbed, nor an empty store.
void setOut(const User& user, const Value& ownerId)
{
    require(secondsToWait(user) == 0, Refusal::challengeIsCoolingDown);
    // The store may have been emptied or protected since the search, so a user is checked again.
    // Clubs have neither and pass.
    if (const std::optional<User> owner = user.world.find(ownerId)) {
        require(!isProtected(*owner), Refusal::opponentIsProtected);
        require(factoryOf(*owner)["current_goods_num"].number() > 0, Refusal::opponentHasNoDrinks);
    }
    // Starts the pause before the match is decided, so it runs whether he wins or loses.
    user["healthcenter"]["factory"].set("next_challenge_time", user.now() + cooldown);
}

// Each search leads to one robbery.
Value challenge(const User& user, const Value& request)
{
    setOut(user, request["user_id"]);
    const Value target = foundTarget(user.list("healthcenter", "factories"), request["user_id"]);
    user["healthcenter"].set("factories", Value::list());
    return rob(user, request["user_id"], target["goods_num"].integer());
}

Value endCooldown(const User& user, const Value&)
{
    // The fraction of a second is dropped, so with less than one second left the end of the wait
    // is free.
    if (const int wait = int(secondsToWait(user)); wait > 0)
        user.pay(id::diamonds, firstCooldownPrice + wait / cooldownStep * pricePerStep);
    user["healthcenter"]["factory"].set("next_challenge_time", 0);
    return Value::record();
}

// --- and what is told of them

Value showFactory(const User& user, const Value&)
{
    // Has to come before the answer is built, so that it already shows what the robber took.
    awaitRobber(user);
    return tell(user);
}

Value showRecords(const User& user, const Value&)
{
    return {{"attack_record_vec", attacks(user).tell()}, {"defend_record_vec", defences(user).tell()}};
}

Value showAgain(const User& user, const Value& request)
{
    // Type 1 means the matches in which the user was robbed, anything else those in which he was
    // the robber.
    const Value match = (request["type"] == Value(1) ? defences : attacks)(user).inRow(request["index"]);
    return {{"battle_report", match["report"]}, {"energy_bottle_num", match["record"]["rob_num"]}};
}

Value avenge(const User& user, const Value& request)
{
    const Value record = defences(user).inRow(request["index"])["record"],
                robber = record["battle_record_info"]["user_id"];
    require(record["avenge_flag"].truth(), Refusal::badRequest);
    setOut(user, robber);
    // Cleared after setOut has let him go, and whatever the result, so each robbery can be avenged
    // once.
    record.set("avenge_flag", false);
    // There was no search to name a stock, so a club counts as having 10 drinks, of which a win
    // brings 3.
    return rob(user, robber, fewestDrinks);
}

// The town marks the factory from the time at which there is something to collect.
const News news{[](const User& user, const Value& told) {
    const Value factory = factoryOf(user);
    const int speed = perHour(factory["machine_vec"]);
    const bool isEmpty = factory["current_goods_num"].number() == 0;
    if (!user.hasUnlocked(unlock_ids::drinkFactory) || (isEmpty && speed == 0))
        return;
    // With an empty store the first drink is due a full drink's time after counted_at, at 12 per
    // hour 300 seconds. The return above has ruled out a speed of 0 here.
    const double nextDrink = isEmpty ? factory["counted_at"].number() + hour / speed : 0;
    told.set("drink_receive_time", std::ceil(std::max(factory["next_receive_time"].number(), nextDrink)));
}};

const Handlers handlers{
    {"healthcenter.HealthCenterInfoReq", showFactory},
    {"healthcenter.GetGoodsReq", collect},
    {"healthcenter.ResetReceiveTimeReq", endWait},
    {"healthcenter.UpgradeMachineReq", upgrade},
    {"healthcenter.UnlockNewMachineReq", unlock},
    {"healthcenter.SearchTargetReq", search},
    {"healthcenter.SearchPanelReq", showSearch},
    {"healthcenter.ResetSearchTimeReq", endCooldown},
    {"healthcenter.ChallengeTargetReq", challenge},
    {"healthcenter.RobBattleRecordReq", showRecords},
    {"healthcenter.RobBattleReportReq", showAgain},
    {"healthcenter.AvengeReq", avenge},
};

}

}
