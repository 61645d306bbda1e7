// The arena: every user has a rank, and takes that of a better one whom he beats. He meets the defences of
// others, and the matches are decided here.
#include <algorithm>
#include <optional>
#include <vector>

#include "core/messages.h"
#include "foundation/data/unlock_ids.h"
#include "server/calendar.h"
#include "server/guilds.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr std::size_t offered = 3;
constexpr std::size_t reach = 6; // so many places further up are those whom he may meet
constexpr double beatable = 0.8; // of his strength: against these a tired team wins, too

double idOf(const Value& info)
{
    return messages::number64(info["user_id"]);
}

// --- ranks: a list of user ids, the first place first

// Before anybody has played, the computer's clubs stand there by their strength. New ones come to the end, as
// users do; and when an update has made some stronger, these take the places of weaker ones.
Value ranking(World& world)
{
    const Value arena = world["pvp"], ids = begun(arena, "ranking", Value::list());
    const auto known = world["rival"]["list"].size();
    if (arena["clubs"] == Value(known))
        return ids;
    arena.set("clubs", known);
    const Value clubs = rivalsByStrength(world);
    for (std::size_t n = known; n > 0; --n)
        if (const Value id = idOf(clubs.at(n)); std::find(ids.begin(), ids.end(), id) == ids.end())
            ids.push(id);
    std::size_t strongest = known;
    for (std::size_t place = 1; place <= ids.size(); ++place)
        if (knownRival(world, ids.at(place)))
            ids.setAt(place, idOf(clubs.at(strongest--)));
    return ids;
}

// Counted from 1; 0 for who has none.
std::size_t placeOf(World& world, double id)
{
    std::size_t place = 0;
    for (const Value& holder : ranking(world))
        if (++place; holder == Value(id))
            return place;
    return 0;
}

// Who comes for the first time begins at the end.
std::size_t placeOf(const User& user)
{
    const double id = idOf(user.info());
    if (placeOf(user.world, id) == 0)
        ranking(user.world).push(id);
    return placeOf(user.world, id);
}

// As rankings tell of him.
Value entry(World& world, std::size_t place)
{
    const Value id = ranking(world).at(place);
    const std::optional<User> user = world.find(id);
    return {{"rank", place}, {"user_info", user ? publicInfo(*user) : knownRival(world, id)}};
}

// --- whom he meets

// Each day has a mission to win here. When all who are drawn are too strong for him, he meets the next one
// behind him who isn't, or else the last of all. The strongest makes room for that; for leaders it is the one
// furthest behind them, or they couldn't rise.
void addSomebodyToBeat(const User& user, std::size_t own, const Value& places)
{
    const double power = beatable * teamPower(user);
    const auto canBeat = [&](const Value& place) {
        const Value other = entry(user.world, std::size_t(place.integer()))["user_info"];
        return other["fighting_capacity"].number() <= power;
    };
    if (std::any_of(places.begin(), places.end(), canBeat))
        return;
    const std::size_t all = ranking(user.world).size();
    std::size_t next = std::max(own, offered + 1) + 1; // so that nobody comes twice
    while (next < all && !canBeat(next))
        ++next;
    if (next > all)
        return;
    places.removeAt(own <= offered ? places.size() : 1);
    places.push(next);
}

// Some of those before him, the weakest first; the leaders meet who comes behind them.
void drawOpponents(const User& user)
{
    user.needsUnlocked(unlock_ids::arena);
    const std::size_t own = placeOf(user), all = ranking(user.world).size();
    const std::size_t first = own > reach ? own - reach : 1, last = std::max(own - 1, offered + 1);
    const Value places = Value::list(), drawn = Value::list();
    for (std::size_t place = first; place <= std::min(last, all); ++place)
        if (place != own)
            places.push(place);
    while (places.size() > offered)
        places.removeAt(std::size_t(user.world.chance.random(int(places.size()))));
    addSomebodyToBeat(user, own, places);
    for (std::size_t n = places.size(); n > 0; --n)
        drawn.push({{"user_id", ranking(user.world).at(std::size_t(places.at(n).integer()))},
            {"rank", places.at(n)}});
    user["pvp"].set("offered", drawn);
    user["pvp"].set("offered_at", own);
}

Value tellOpponents(const User& user)
{
    const Value opponents = Value::list();
    for (const Value& drawn : user["pvp"]["offered"])
        opponents.push(entry(user.world, std::size_t(drawn["rank"].integer())));
    return opponents;
}

bool keepsRank(World& world, const Value& opponent)
{
    return opponent["rank"] == Value(placeOf(world, opponent["user_id"].number()));
}

// Until he has played or asks for others he finds the same ones, unless ranks have changed meanwhile.
bool areStillThere(const User& user)
{
    const Value drawn = user["pvp"]["offered"];
    return user["pvp"]["offered_at"] == Value(placeOf(user))
        && std::all_of(drawn.begin(), drawn.end(),
            [&user](const Value& opponent) { return keepsRank(user.world, opponent); });
}

// --- how often

int triesOfToday(const User& user)
{
    return int(setting("PVP_FREE_TRIES")) + user.today()["arena_purchases"].integer();
}

int triesLeft(const User& user)
{
    return triesOfToday(user) - user.today()["arena_matches"].integer();
}

int secondsToWait(const User& user)
{
    return int(std::max(0.0, user["pvp"]["ready_at"].number() - user.now()));
}

// --- what a rank brings

// Every evening it is paid by mail to whoever has ever challenged somebody. Where no server ran at that time,
// the last evening is paid before anybody can change the ranks.
const Happening ranksArePaid{[](const User& user) {
    constexpr int payHour = 21;
    const clocks::Date now = user.world.clock.date();
    const auto due = double(clocks::seconds(
        {now.year, now.month, now.hour < payHour ? now.day - 1 : now.day, payHour}, Clock::zone));
    if (user.records["pvp"]["paid_at"].number() >= due)
        return;
    user["pvp"].set("paid_at", user.now());
    if (!user["pvp"]["has_played"])
        return;
    const std::size_t place = placeOf(user.world, idOf(user.info()));
    const Value tiers = table("pvp_reward");
    int tier = 1;
    while (tiers.has(tier + 1) && double(place) > tiers[tier]["rank"].number())
        ++tier;
    const Value reward = tiers[tier];
    sendMail(user, mail_ids::arenaReward, {place},
        Value::list({{{"item_id", id::diamonds}, {"item_num", reward["diamond"]}},
            {{"item_id", id::gold}, {"item_num", reward["gold"]}},
            {{"item_id", id::honour}, {"item_num", reward["honor"]}}}));
}};

// A season's event ends with prizes for the best who have played in it, which stand in its start data.
const Happening seasonsEnd{[](const User& user) {
    const Value plan = user.world["activity"]["ranking"];
    if (!plan || user.records["pvp"]["has_prize"])
        return;
    const auto season = periodOf(user.world, plan["event"].integer());
    if (user.now() <= season->end)
        return;
    const Value arena = user["pvp"];
    arena.set("has_prize", true);
    // In older worlds nobody knows when he has last played.
    const double played = begun(arena, "played_at", arena["has_played"] ? season->end : 0).number();
    const std::size_t place = placeOf(user.world, idOf(user.info()));
    for (const Value& prize : plan["prizes"])
        if (played >= season->start && double(place) <= prize["last"].number())
            return sendMail(user, prize["mail"].integer(), {place}, prize["things"].copy());
}};

// --- requests

Value showArena(const User& user, const Value&)
{
    const std::size_t rank = placeOf(user);
    if (!areStillThere(user))
        drawOpponents(user);
    const Value arena = user["pvp"];
    arena.set("top_rank", std::min<double>(arena["top_rank"].number(double(rank)), double(rank)));
    return {{"self_rank", rank}, {"top_rank", arena["top_rank"]}, {"rank_info_vec", tellOpponents(user)},
        {"fight_cooling_time", secondsToWait(user)}, {"surplus_num", triesLeft(user)},
        {"max_num", triesOfToday(user)}, {"cd_consume", setting("PVP_COOLDOWN_DIAMONDS")},
        {"num_consume", price("diamond_buying_pvp_buying", user.today()["arena_purchases"].integer())},
        {"remain_buy_count",
            std::max(0, user.vipAllows("PVP_reset") - user.today()["arena_purchases"].integer())}};
}

Value showOthers(const User& user, const Value&)
{
    drawOpponents(user);
    return {{"rank_info_vec", tellOpponents(user)}};
}

Value showRanking(const User& user, const Value&)
{
    const Value entries = Value::list();
    for (std::size_t place = 1; place <= ranking(user.world).size(); ++place)
        entries.push(entry(user.world, place));
    return {{"rank_info_vec", entries}};
}

PastMatches pastMatches(const User& user)
{
    return {user, "pvp", "past"};
}

// Gives how many places the winner has gained.
double settle(const User& user, double opponent, bool won)
{
    const std::size_t own = placeOf(user), other = placeOf(user.world, opponent);
    if (!won || other > own)
        return 0;
    ranking(user.world).setAt(other, idOf(user.info()));
    ranking(user.world).setAt(own, opponent);
    return double(own - other);
}

// What he fights for is the rank that he has seen. Somebody may have taken it meanwhile.
Value challenge(const User& user, const Value& request)
{
    const double opponent = messages::number64(request["user_id"]);
    const Value seen = find(user["pvp"]["offered"], "user_id", opponent);
    require(seen && keepsRank(user.world, seen), Refusal::ranksHaveChanged);
    require(triesLeft(user) > 0, Refusal::noChallengesLeftToday);
    require(secondsToWait(user) == 0, Refusal::challengeIsCoolingDown);
    user.today().set("arena_matches", user.today()["arena_matches"].integer() + 1);
    user["pvp"].set("ready_at", user.now() + setting("PVP_COOLDOWN"));
    user["pvp"].set("has_played", true);
    user["pvp"].set("played_at", user.now());
    user["pvp"].set("offered_at", {}); // he meets others next

    const Rival other = rival(user.world, request["user_id"]);
    const Decided match = decideMatch(user.world, ownTeam(user), other.team);
    const bool won = match.score.won();
    const double gained = settle(user, opponent, won);
    countForWeek(user.list("association", "challenges"), user.now(), 1);
    const auto record = [&](const Value& against, bool hasWon, bool attacked) -> Value {
        return {{"battle_record_info", battleRecord(user.world, against, hasWon)}, {"change_rank", gained},
            {"attack", attacked}};
    };
    pastMatches(user).remember(record(other.info, won, true), match);
    if (const std::optional<User> defender = user.world.find(request["user_id"])) {
        pastMatches(*defender).remember(record(user.info(), !won, false), match);
        if (gained > 0)
            sendMail(*defender, mail_ids::arenaRankLost, {user.info()["user_name"], placeOf(*defender)});
    }
    const Value reply{{"battle_report", match.report}};
    if (won)
        reply.set("item_info", rewardBox(user));
    return reply;
}

Value endCooldown(const User& user, const Value&)
{
    if (secondsToWait(user) > 0)
        user.pay(id::diamonds, int(setting("PVP_COOLDOWN_DIAMONDS")));
    user["pvp"].set("ready_at", 0);
    return {};
}

Value buyTry(const User& user, const Value&)
{
    if (triesLeft(user) <= 0) // else he has new ones since midnight, and only has to hear of them
        user.buyToday("arena_purchases", user.vipAllows("PVP_reset"), "diamond_buying_pvp_buying");
    return {{"surplus_num", triesLeft(user)}, {"max_num", triesOfToday(user)}};
}

const Handlers handlers{
    {"pvp.PVPRankMainReq", showArena},
    {"pvp.PVPRankPanelReq", showRanking},
    {"pvp.PVPRankRefreshReq", showOthers},
    {"pvp.PVPRankChallengeReq", challenge},
    {"pvp.PVPRankChallengeCDReq",
        [](const User& user, const Value&) -> Value {
            return {{"fight_cooling_time", secondsToWait(user)}};
        }},
    {"pvp.PVPRankResetTimeReq", endCooldown},
    {"pvp.PVPRankBuyNumReq", buyTry},
    {"pvp.PVPRankRecordReq",
        [](const User& user, const Value&) -> Value {
            return {{"record_vec", pastMatches(user).tell()}};
        }},
    {"pvp.PVPRankReportReq",
        [](const User& user, const Value& request) -> Value {
            const Value match = pastMatches(user).inRow(request["index"]);
            return {{"change_rank", match["record"]["change_rank"]}, {"battle_report", match["report"]}};
        }},
};

}

}
