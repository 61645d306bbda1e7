/*
 * Holds the rules of the sports quiz as free functions over the server's record, without any state
 * of their own. The list rows and the history popup both get their names, states and amounts here,
 * so the two agree in wording. Amounts go through paid, which differs by rate: old quizzes have a
 * fixed one for single bets, and otherwise the gamble_rate setting applies.
 */
#include "events/quiz/quiz.h"

#include <cstdint>

#include "core/text.h"
#include "foundation/data/global_data.h"

namespace {

constexpr int lastClub = 30; // higher ids aren't clubs
constexpr int lastKind = 4;  // quizzes of other kinds say themselves what they are about
constexpr double oldTickets = 5, oldRate = 50;

double setting(std::string_view name)
{
    return global_data::initial[name]["value"].number();
}

// Rounded up. In whole numbers, so that no inexact fraction adds a point.
double paid(double tickets, const Value& odds, double rate)
{
    // Odds come times 10000, hence the division; adding one - 1 first rounds a positive amount up.
    // 1 ticket at odds 18500 and rate 50 gives 925000, then 934999 / 10000 = 93 for an exact 92.5.
    // Fractions in the factors are cut off before they are multiplied.
    constexpr std::int64_t one = 10000;
    return double((std::int64_t(tickets) * std::int64_t(odds.number()) * std::int64_t(rate) + one - 1) / one);
}

bool isClub(const Value& quiz, quiz::Side side)
{
    return quiz::of(quiz, side, "id").integer() <= lastClub;
}

}

namespace quiz {

Value of(const Value& quiz, Side side, std::string_view field)
{
    return quiz[(side == Side::left ? "left_" : "right_") + std::string(field)];
}

bool isMatch(const Value& quiz)
{
    return isClub(quiz, Side::left) && isClub(quiz, Side::right);
}

bool isDecided(const Value& quiz)
{
    return quiz["result"].integer() != 0;
}

bool hasWon(const Value& quiz, Side side)
{
    return quiz["result"].integer() == int(side);
}

std::string standing(const Value& quiz, double now)
{
    // Tested before the start time, so a result settles the matter whatever the clock says.
    if (isDecided(quiz))
        return "已结束";
    if (quiz["start_time"].number() > now)
        return "";
    return isMatch(quiz) ? "比赛进行中" : "进行中";
}

std::string name(const Value& quiz, Side side)
{
    const std::string own = of(quiz, side, "name").text();
    // Ids up to 30 are looked up in the table of clubs; a higher id keeps the name in the record.
    return isClub(quiz, side) ? global_data::select_star[of(quiz, side, "id")]["CLUB"].text(own) : own;
}

std::string title(const Value& quiz)
{
    return text::format(
        isMatch(quiz) ? "%s(客) VS %s(主)" : "%s 或 %s", {name(quiz, Side::left), name(quiz, Side::right)});
}

std::string typeName(const Value& quiz, const Value& type)
{
    const bool isCommon = type.integer() >= 1 && type.integer() <= lastKind;
    return isCommon ? global_data::quiz_type[type]["quiz_type"].text() : quiz["type_name"].text();
}

std::string choice(const Value& description, const Value& odds)
{
    return text::format("%s(收益率:%.2f)", {description.text(), odds.number() / 10000});
}

std::string points(double amount)
{
    return text::format("%d竞猜点", {amount});
}

double payout(double tickets, const Value& odds)
{
    return paid(tickets, odds, setting("gamble_rate"));
}

bool isOld(const Value& quiz)
{
    return quiz["start_time"].number() < setting("quiz_rate_change_threshold");
}

double shownTickets(const Value& quiz, const Value& tickets)
{
    // 3 tickets of an old quiz are shown as 15.
    return tickets.number() * (isOld(quiz) ? oldTickets : 1);
}

double betIncome(const Value& quiz, const Value& bet)
{
    // Takes the tickets as staked, not as shown: 2 at odds 18500 in an old quiz bring 2 * 1.85 *
    // 50 = 185.
    return paid(bet["bet_count"].number(), bet["odds"], isOld(quiz) ? oldRate : setting("gamble_rate"));
}

Stakes stakes(const Value& quiz, Side side)
{
    // Before a result neither side has lost, so the income is what could be won. Each stake is
    // rounded up by itself before it is added.
    const bool hasLost = hasWon(quiz, side == Side::left ? Side::right : Side::left);
    Stakes sum;
    for (const Value& stake : of(quiz, side, "confirm")) {
        const double tickets = shownTickets(quiz, stake["con_count"]);
        sum.tickets += tickets;
        sum.income += hasLost ? 0 : payout(tickets, stake["odds"]);
    }
    return sum;
}

}
