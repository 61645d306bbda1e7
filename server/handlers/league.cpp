// The league contest: a few matches for each entry, against whoever is found, and decided here.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int usersPerPoint = 3;
constexpr double winsForProgress = 0.6;              // of an entry's matches
constexpr int pointsForWin = 3, marginForPoint = 10; // and one more for each ten by which he has won

double rule(std::string_view name)
{
    return table("league_match")[name]["value"].number();
}

// A season lasts from Monday to Sunday, and the themes take turns. Whoever asks first begins it.
int season(World& world)
{
    constexpr int daysInWeek = 7, aMonday = 4; // the fifth of January 1970
    const int number = (world.clock.today() - aMonday) / daysInWeek;
    if (world["league"]["season_number"] == Value(number))
        return number;

    const auto day = [&](int weekday) {
        const double begins = Clock::timeOn(aMonday + number * daysInWeek + weekday);
        const clocks::Date date = clocks::date(std::int64_t(begins), Clock::zone);
        return text::format("%d.%02d.%02d", {date.year, date.month, date.day});
    };
    int themes = 0;
    while (table("league_theme")[themes + 1])
        ++themes;
    const Value told = world["league"]["season"];
    told.set("theme_id", number % themes + 1);
    told.set("show_theme_id", (number + 1) % themes + 1);
    told.set("season_cycle", day(0) + "-" + day(daysInWeek - 1));
    world["league"].set("season_number", number);
    return number;
}

// Points count for the season in which they were won.
Value panel(const User& user)
{
    const Value league = user["league"], panel = begun(league, "panel", Value::record()),
                now = season(user.world);
    if (league.has("season_number") && league["season_number"] != now)
        panel.set("current_score", 0);
    league.set("season_number", now);
    return panel;
}

int score(const User& user)
{
    return panel(user)["current_score"].integer();
}

// --- the standing

// The best of the computer's clubs are known by name. Behind the last of them each point is shared by a few
// others.
int rankAt(World& world, std::size_t place, int score)
{
    const Value known = world["league"]["ranking"];
    const int behind = known.at(known.size())["score"].integer() - score;
    return int(place) + std::max(0, behind) * usersPerPoint;
}

// They and all users who have taken part, the best first.
Value ranking(World& world)
{
    const Value ranking = Value::list();
    for (const Value& club : world["league"]["ranking"])
        ranking.push({{"user_info", knownRival(world, club["user_id"])}, {"score", club["score"]}});
    for (const User& user : world.users()) {
        if (panel(user)["join_count"].integer() == 0)
            continue;
        std::size_t place = 1;
        while (place <= ranking.size() && ranking.at(place)["score"].number() >= score(user))
            ++place;
        ranking.insertAt(place, {{"user_info", publicInfo(user)}, {"score", score(user)}});
    }
    for (std::size_t place = 1; place <= ranking.size(); ++place)
        ranking.at(place).set("rank", rankAt(world, place, ranking.at(place)["score"].integer()));
    return ranking;
}

int rank(const User& user)
{
    const Value all = ranking(user.world);
    for (const Value& each : all)
        if (each["user_info"]["user_id"] == user.info()["user_id"])
            return each["rank"].integer();
    return rankAt(user.world, all.size() + 1, 0);
}

Value showPanel(const User& user, const Value&)
{
    const Value told = panel(user).copy();
    for (const auto& [name, value] : user.world["league"]["season"].fields())
        told.set(name, value);
    told.set("award_type", told["award_type"] ? told["award_type"] : "kNone");
    told.set("join_count", told["join_count"].integer()); // also for who has never entered
    told.set("current_score", score(user));
    told.set("current_rank", rank(user));
    told.set("today_join_count", user.today()["contests"].integer());
    told.set("buy_count", user.today()["contest_tickets"].integer());
    return told;
}

Value rewardsOf(const User& user)
{
    return user.world["league"]["rewards"][panel(user)["award_type"].text()];
}

Value receiveReward(const User& user, const Value&)
{
    const Value rewards = rewardsOf(user);
    require(!rewards.empty(), Refusal::contestRewardIsTaken);
    const Value told = Value::list();
    for (const Value& reward : user.give(rewards))
        told.push({{"item_template_id", reward["res_id"]}, {"item_count", reward["res_val"]}});
    panel(user).set("award_type", "kNone");
    return {{"item_template_vec", told}};
}

// What he hasn't taken when he enters again, as there is room for one reward only.
void mailReward(const User& user)
{
    sendLeftRewards(user, "争霸赛", rewardsOf(user));
    panel(user).set("award_type", "kNone");
}

// --- entries: some are free each day, the others take a ticket

bool takesEntries(const User& user)
{
    constexpr int inHour = 60;
    const clocks::Date now = user.world.clock.date();
    const int second = (now.hour * inHour + now.minute) * inHour + now.second;
    return user.world["league"]["season"]["today_open_flag"].truth()
        && second >= rule("application_time_start") && second < rule("application_time_end");
}

Value enter(const User& user, const Value&)
{
    user.needsUnlocked(unlock_ids::contest);
    require(takesEntries(user), Refusal::contestIsClosed);
    require(!panel(user)["already_open"].truth(), Refusal::badRequest);
    const int entered = user.today()["contests"].integer();
    if (entered >= rule("daily_free"))
        user.pay(int(rule("league_ticket")), 1, Refusal::notEnoughContestTickets);
    mailReward(user);
    user.today().set("contests", entered + 1);
    panel(user).set("already_open", true);
    panel(user).set("join_count", panel(user)["join_count"].integer() + 1);
    panel(user).set("rematch_count", 0);
    panel(user).set("record_vec", Value::list());
    return {{"today_join_count", entered + 1}};
}

Value buyTicket(const User& user, const Value& request)
{
    const int ticket = int(rule("league_ticket"));
    require(request["item_id"].integer() == ticket, Refusal::notForSale);
    const int bought = user.today()["contest_tickets"].integer();
    require(bought < rule("ticket_times"), Refusal::noPurchasesLeftToday);
    user.pay(id::diamonds, int(rule("new_league_cost")));
    user.give(ticket, 1);
    user.today().set("contest_tickets", bought + 1);
    return {{"item_id", ticket}, {"item_num", user.count(ticket)}};
}

// --- matches

// The matches of this entry, in the order in which they were played.
Value records(const User& user)
{
    return begun(panel(user), "record_vec", Value::list());
}

// He meets whom he has found, also if he needs a drink first.
Value search(const User& user, const Value&)
{
    require(panel(user)["already_open"].truth(), Refusal::contestIsClosed);
    user["league"].set("target", anyRivals(user.world, 1).at(1));
    bool full = true;
    for (const Value& player : ownTeam(user)["players"])
        full = full
            && (player["player_id"].number() == 0 || player["energy"].number() >= setting("INIT_PLAYER_HP"));
    return {{"team_energy_full", full}};
}

struct Played {
    Value record, reply;
};

Played play(const User& user, const Value& opponent)
{
    const Decided match = decideMatch(user.world, ownTeam(user), rival(user.world, opponent["user_id"]).team);
    tire(user);
    if (match.score.won())
        panel(user).set("current_score",
            score(user) + pointsForWin + (match.score.own - match.score.other) / marginForPoint);
    const int level = opponent["level"].integer(); // nobody counts his matches, so it stands in for them
    return {{{"target_name", opponent["user_name"]}, {"target_win", level / 4}, {"target_failure", level / 6},
                {"attack_score", match.score.own}, {"defend_score", match.score.other},
                {"win_flag", match.score.won()}},
        {{"battle_report", match.report}}};
}

// The last match of an entry decides what it has brought.
void endEntry(const User& user)
{
    const Value played = records(user);
    const auto won
        = std::ranges::count_if(played, [](const Value& match) { return match["win_flag"].truth(); });
    const double share = double(won) / double(played.size());
    panel(user).set("already_open", false);
    panel(user).set("award_type", share >= winsForProgress ? "kProgress" : won > 0 ? "kKeep" : "kEncourage");
}

Value challenge(const User& user, const Value&)
{
    require(panel(user)["already_open"].truth(), Refusal::contestIsClosed);
    require(double(records(user).size()) < rule("match_times"), Refusal::noFreeContestsLeft);
    const Played played = play(user, require(user["league"]["target"], Refusal::noOpponentFound));
    user["league"].set("target", {});
    records(user).push(played.record);
    if (double(records(user).size()) >= rule("match_times"))
        endEntry(user);
    return played.reply;
}

// A lost match may be played again, but not often.
Value playAgain(const User& user, const Value& request)
{
    const auto place = std::size_t(request["index"].integer()) + 1;
    const Value lost = require(records(user).at(place), Refusal::noRematchPossible);
    require(!lost["win_flag"].truth(), Refusal::noRematchPossible);
    const bool oneMore = double(records(user).size()) >= rule("match_reset_times");
    const int used = panel(user)["rematch_count"].integer();
    require(used < rule("initial_reset") + oneMore, Refusal::noRematchPossible);

    Value opponent;
    for (const Value& other : rivals(user.world))
        if (other["user_name"] == lost["target_name"])
            opponent = other;
    const Played played = play(user, require(opponent, Refusal::noOpponentFound));
    records(user).setAt(place, played.record);
    if (double(records(user).size()) >= rule("match_times") && panel(user)["award_type"] != Value("kNone"))
        endEntry(user); // with another result, as long as the reward hasn't been taken
    panel(user).set("rematch_count", used + 1);
    return played.reply;
}

const Handlers handlers{
    {"league.LeaguePanelReq", showPanel},
    {"league.LeagueRankPanelReq",
        [](const User& user, const Value&) {
            return Value{{"rank_info_vec", ranking(user.world)}};
        }},
    {"league.ReceiveRewardReq", receiveReward},
    {"league.StartLeagueReq", enter},
    {"league.BuyTicketReq", buyTicket},
    {"league.SearchTargetReq", search},
    {"league.ChallengeTargetReq", challenge},
    {"league.RematchReq", playAgain},
};

}

}
