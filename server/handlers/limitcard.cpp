// The limited draws of star cards. Rounds follow each other, each with stars of its own. Draws earn points,
// those of the computer's clubs grow by the day, and when a round has ended the best are sent prizes.
#include <algorithm>
#include <vector>

#include "core/text.h"
#include "foundation/data/event_ids.h"
#include "server/draws.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

// Keeps one round for the whole world and a small record for each user. Both are brought up to
// date as they are read: rounds fills in the first round, and records empties what a user still
// has from an earlier one. Draws add points, ranking sorts users and rivals by them, and the
// happening closes a round that is over. It has to send the prizes before it moves the round
// number on, for a new number is what makes records forget the points.
constexpr int singleDraw = 5, tenDraw = 6;
// Ten cards at once bring 120 points, ten single draws only 100.
constexpr int pointsForOne = 10, pointsForTen = 120;
constexpr int roundLasts = 7, roundIsShown = 8; // days; the ranking is there a little longer
constexpr std::size_t placesTold = 20;
constexpr std::size_t lastPlaces[]{1, 5, 20}; // for each of the prizes

// --- rounds

// All of them: the number of the one that is shown, when it began, whether its prizes have been sent.
Value rounds(World& world)
{
    const Value shared = world["limitcard"];
    // Counts back by the days the server has been open already. With seven or more of them the
    // first round is over from the start, and the happening closes it when it next runs.
    if (!shared.has("round")) {
        shared.set("round", 1);
        shared.set("began", Clock::timeOn(world.clock.today() - shared["days_open"].integer()));
    }
    return shared;
}

double endOf(const Value& round)
{
    // Counted in whole days: a round begun on day 100 ends on day 107 and gives way to the next on
    // day 108. In between the ranking stands still.
    return Clock::timeOn(Clock::dayOf(round["began"].number()) + roundLasts);
}

double nextAfter(const Value& round)
{
    return Clock::timeOn(Clock::dayOf(round["began"].number()) + roundIsShown);
}

bool hasEnded(World& world)
{
    return double(world.clock.now()) >= endOf(rounds(world));
}

Value cycle(World& world)
{
    const Value cycles = table("limit_star_points2");
    // Rows count from 1. With three of them, rounds 1, 2, 3 and 4 use rows 1, 2, 3 and 1.
    return (rounds(world)["round"].integer() - 1) % int(cycles.size()) + 1;
}

// What the user has done in this round; a new one begins with nothing.
Value records(const User& user)
{
    const Value own = user["limitcard"], round = rounds(user.world)["round"];
    // Points and next_free have to be read through here, or they could be those of an earlier
    // round. A next_free of 0 lies in the past, so each round opens with a free single draw.
    if (!(own["round"] == round)) {
        own.set("round", round);
        own.set("points", 0);
        own.set("next_free", 0);
    }
    return own;
}

// --- the ranking

int pointsOf(World& world, const Value& rival)
{
    constexpr double day = 86'400; // seconds
    // Time stops at the end of the round, so the prizes go by the same points however late they
    // are sent.
    const double time = std::min(double(world.clock.now()), endOf(rounds(world))),
                 days = (time - rounds(world)["began"].number()) / day;
    // Cut down to a multiple of ten, as users' points are: 300 a day make 465 after 1.55 days,
    // which count as 460.
    return std::max(0, int(rival["points_a_day"].number() * days / pointsForOne) * pointsForOne);
}

// Who has points, the best first.
std::vector<Value> ranking(World& world)
{
    std::vector<Value> entries;
    const auto add = [&entries](const Value& info, const Value& points) {
        if (points.integer() > 0)
            entries.push_back({{"user_info", info}, {"rank_param", points}});
    };
    for (const User& user : world.users())
        add(publicInfo(user), records(user)["points"]);
    for (const Value& rival : rounds(world)["rivals"])
        add(knownRival(world, rival["user_id"]), pointsOf(world, rival));
    // Stable, so equal points keep the order of adding: users stand before rivals.
    std::ranges::stable_sort(
        entries, std::ranges::greater(), [](const Value& entry) { return entry["rank_param"].integer(); });
    for (std::size_t n = 0; n < entries.size(); ++n)
        entries[n].set("rank", n + 1);
    return entries;
}

Value placeOf(const std::vector<Value>& entries, const User& user)
{
    for (const Value& entry : entries)
        if (entry["user_info"]["user_id"] == user.info()["user_id"])
            return entry["rank"];
    // Whoever has no points is not among the entries. sendPrize takes 0 to mean no prize.
    return 0;
}

// --- its end

void sendPrize(const User& user, std::size_t place)
{
    // Place 1 gets prize 1, places 2 to 5 prize 2, places 6 to 20 prize 3. Place 21 is beyond all
    // three limits and comes to 4, which does not exist. Place 0 would come to 1, so it has to be
    // turned away separately.
    std::size_t prize = 1;
    for (const std::size_t last : lastPlaces)
        if (place > last)
            ++prize;
    if (place == 0 || prize > std::size(lastPlaces))
        return;
    const Value row = table("limit_star_points2")[cycle(user.world)];
    sendMail(user, mail_ids::starCardsPrize, {place},
        attached(amounts(row["item"].at(prize), row["num"].at(prize))));
}

void endRound(World& world)
{
    const std::vector<Value> entries = ranking(world);
    for (const User& user : world.users())
        sendPrize(user, std::size_t(placeOf(entries, user).integer()));
    // The happening looks at this mark, so the prizes are not sent again while the ended round is
    // still shown.
    rounds(world).set("is_paid", true);
}

void beginRound(World& world)
{
    const Value shared = rounds(world);
    // Whole spans of eight days, so rounds that nobody saw are skipped. Begun on day 100 and
    // looked at on day 117, passed is 2 and the new round began on day 116.
    const int first = Clock::dayOf(shared["began"].number()),
              passed = (world.clock.today() - first) / roundIsShown;
    shared.set("round", shared["round"].integer() + passed);
    shared.set("began", Clock::timeOn(first + passed * roundIsShown));
    shared.set("is_paid", false);
}

const Happening happening{[](const User& user) {
    World& world = user.world;
    if (!hasEnded(world))
        return;
    // When nothing has run since before the end, both steps may be due in the same call.
    if (!rounds(world)["is_paid"].truth())
        endRound(world);
    if (double(world.clock.now()) >= nextAfter(rounds(world)))
        beginRound(world);
}};

// --- requests

Value told(const User& user)
{
    return {{"draw_card_type", singleDraw},
        {"timeout", std::max(0.0, records(user)["next_free"].number() - user.now())}};
}

std::string period(const Value& round)
{
    const auto words = [](double time) {
        const clocks::Date date = clocks::date(std::int64_t(time), Clock::zone);
        return text::format("%d月%02d日%02d:%02d", {date.month, date.day, date.hour, date.minute});
    };
    return words(round["began"].number()) + "-" + words(endOf(round));
}

Value show(const User& user, const Value&)
{
    needsEvent(user, event_ids::starCards);
    const std::vector<Value> entries = ranking(user.world);
    const Value best = Value::list(), round = rounds(user.world);
    for (std::size_t n = 0; n < std::min(entries.size(), placesTold); ++n)
        best.push(entries[n]);
    return {{"cycle_id", cycle(user.world)}, {"surplus_time", std::max(0.0, endOf(round) - user.now())},
        {"duration_data", period(round)},
        {"self_rank_info", {{"rank", placeOf(entries, user)}, {"rank_param", records(user)["points"]}}},
        {"rank_info_vec", best}, {"card_info_vec", Value::list({told(user), {{"draw_card_type", tenDraw}}})}};
}

Value starsOf(World& world)
{
    const Value stars = Value::list();
    for (const auto& id : text::split(table("limit_star_points2")[cycle(world)]["show_playerid"].text(), ","))
        stars.push(Value(id).integer());
    return stars;
}

Value draw(const User& user, const Value& request)
{
    needsEvent(user, event_ids::starCards);
    // This also keeps users' points as they are from the end of the round until the next one
    // begins.
    require(!hasEnded(user.world), Refusal::drawEventIsOver);
    const bool isTen = request["draw_card_type"] == Value("kDiamondLimitTenDraw");
    require(isTen || request["draw_card_type"] == Value("kDiamondLimitOneDraw"), Refusal::badRequest);
    const int kind = isTen ? tenDraw : singleDraw;
    const Value row = table("draw")[kind], own = records(user);
    const double now = user.now();
    // The wait counts from this draw, so free draws do not pile up. Ten at once cost diamonds even
    // when a free draw is due, and leave the wait as it is.
    if (!isTen && own["next_free"].number() <= now)
        own.set("next_free", now + row["CD"].number());
    else
        user.pay(id::diamonds, row["diamond"].integer());
    own.set("points", own["points"].integer() + (isTen ? pointsForTen : pointsForOne));
    const Value reply = drawCards(user, kind, starsOf(user.world));
    reply.set("card_info", isTen ? Value{{"draw_card_type", tenDraw}} : told(user));
    return reply;
}

const Handlers handlers{
    {"limitcard.CardInfoReq", show},
    {"limitcard.DrawCardReq", draw},
};

// When there is a free draw again: when a round has ended, in the next one.
const News news{[](const User& user, const Value& told) {
    // After the end next_free still belongs to the old round. The next one sets it to 0, so its
    // beginning is the time to tell.
    told.set("next_free_limit_card_time",
        hasEnded(user.world) ? nextAfter(rounds(user.world)) : records(user)["next_free"].number());
}};

}

}
