// Signing in: once a day in the month's calendar, and a round a day for those who have paid something.
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int luxuryRounds = 25;
constexpr int notPaid = 0, ready = 1, taken = 2; // states of the day's round

// Of the two tables with calendars, the second is for months that have a 31st.
int calendarFor(const clocks::Date& month)
{
    constexpr int last = 31; // which else is the first of the next month
    const auto time = clocks::seconds({month.year, month.month, last}, Clock::zone);
    return clocks::date(time, Clock::zone).day == last ? 1 : 0;
}

// They begin anew with each month.
Value calendar(const User& user)
{
    const Value sign = user["sign"];
    constexpr int monthsInYear = 12;
    const clocks::Date today = user.world.clock.date();
    const int month = today.year * monthsInYear + today.month;
    // The grown club begins with some days, which this month may not have had yet.
    const bool isTooEarly = !sign.has("month") && sign["calendar"]["cur_idx"].integer() >= today.day;
    if (!sign.has("calendar") || isTooEarly || sign["month"].integer(month) != month)
        sign.set("calendar", {{"cur_idx", 0}, {"last_sign_time", 0}, {"sign_vec", Value::list()}});
    sign["calendar"].set("cfg_idx", calendarFor(today));
    sign.set("month", month);
    return sign["calendar"];
}

// Some days give a second share from a certain VIP level on.
struct Day {
    int number;
    Value row; // nothing after the last day
    int got, shares;
};

Day dayToSign(const User& user)
{
    const Value signedDays = calendar(user);
    const bool again = user.today()["signed"].truth();
    const int number = signedDays["cur_idx"].integer() + (again ? 0 : 1);
    const Value row = table(signedDays["cfg_idx"] == Value(0) ? "check_in" : "check_in_1")[number];
    const int doubledFrom = row["vip_level"].integer();
    const bool doubled = doubledFrom > 0 && user.info()["vip_level"].integer() >= doubledFrom;
    const int got = signedDays["sign_vec"].at(std::size_t(number)).integer();
    return {number, row, got, doubled ? 2 : 1};
}

bool canSign(const User& user)
{
    const Day day = dayToSign(user);
    return day.row && day.got < day.shares;
}

// Payments are added up in today()["paid"], in tenths of a yuan like the price.
Value luxuryRound(const User& user)
{
    const Value today = user.today();
    const int done = user["sign"]["luxury_rounds"].integer();
    if (today["luxury"])
        return {{"round", done - 1}, {"nstate", taken}};
    const bool paid = today["paid"].number() >= table("luxury_signin")[1]["money"].number();
    return {{"round", done}, {"nstate", paid ? ready : notPaid}};
}

// The town's button has a red dot while either can be taken.
bool hasReward(const User& user)
{
    const Value round = luxuryRound(user);
    return canSign(user) || (round["nstate"] == Value(ready) && round["round"].integer() < luxuryRounds);
}

void tellNews(const User& user)
{
    user.push("notify.GameInfoNotify", {{"sign_flag", hasReward(user)}});
}

Value signIn(const User& user, const Value&)
{
    user.needsUnlocked(unlock_ids::signingIn);
    const Day day = dayToSign(user);
    require(bool(day.row), Refusal::signedAllDays);
    require(day.got < day.shares, Refusal::signedToday);
    user.give(day.row["normal_id"].integer(), day.row["normal_num"].integer() * (day.shares - day.got));

    const Value signedDays = calendar(user);
    signedDays["sign_vec"].setAt(std::size_t(day.number), day.shares);
    signedDays.set("cur_idx", day.number);
    signedDays.set("last_sign_time", user.world.clock.now());
    user.today().set("signed", true);
    tellNews(user);
    return {{"cur_sign", day.shares}};
}

Value takeLuxury(const User& user, const Value& request)
{
    const Value round = luxuryRound(user), row = table("luxury_signin")[1];
    require(round["round"].integer() < luxuryRounds, Refusal::signedAllDays);
    require(round["nstate"] != Value(taken), Refusal::signedToday);
    require(round["nstate"] == Value(ready) && round["round"] == request["round"], Refusal::taskIsNotDone);
    user.give(amounts(row["item"], row["num"]));
    user["sign"].set("luxury_rounds", round["round"].integer() + 1);
    user.today().set("luxury", true);
    tellNews(user);
    return luxuryRound(user);
}

const Handlers handlers{
    {"sign.SignInfoReq", [](const User& user, const Value&) { return calendar(user); }},
    {"sign.SignReq", signIn},
    {"sign.MoneySignInfoReq", [](const User& user, const Value&) { return luxuryRound(user); }},
    {"sign.MoneySignReq", takeLuxury},
};

const News news{[](const User& user, const Value& told) { told.set("sign_flag", hasReward(user)); }};

}

}
