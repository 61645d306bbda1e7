// The Christmas quiz. Each day users are asked who wins some matches of the league, and back either team for
// a ticket until a match begins. Who was right in more of them is given more. A user goes on to the next
// day's matches when he has been rewarded for the last ones.
#include <algorithm>
#include <string>

#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/ids.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int ticket = id::christmasQuizTicket;
constexpr int left = 1, right = 2;       // as results name the winner
constexpr double hour = 3600, lasts = 2; // hours of a match
constexpr int idsOfDay = 100;            // a quiz's id is its day and its number on it

Value records(const User& user)
{
    return user["xmasquiz"];
}

Value matches(const User& user)
{
    return user.world["xmasquiz"]["matches"];
}

// --- the matches

int today(const User& user)
{
    return user.world.clock.today();
}

bool hasBet(const User& user, int day)
{
    for (const std::string_view side : {"left", "right"})
        for (const auto& [id, bet] : records(user)[side].fields())
            if (Value(id).integer() / idsOfDay == day)
                return true;
    return false;
}

// He stays with those that he has bet on.
int dayOf(const User& user)
{
    const Value day = begun(records(user), "day", today(user));
    if (day.integer() < today(user) && !hasBet(user, day.integer()))
        records(user).set("day", today(user));
    return records(user)["day"].integer();
}

double startOf(const Value& match, int day)
{
    return Clock::timeOn(day, match["hour"].number());
}

// The clubs take turns, so that no day is like the one before.
int club(const Value& number, int day)
{
    constexpr int clubs = 30;
    return (number.integer() + day) % clubs + 1;
}

Value resultOf(const User& user, int id, double start)
{
    if (user.now() < start + lasts * hour)
        return {};
    const Value results = begun(user.world["xmasquiz"], "results", Value::record());
    if (!results.has(std::to_string(id)))
        results.set(std::to_string(id), user.world.chance.random(left, right));
    return results[std::to_string(id)];
}

Value quizzes(const User& user)
{
    const Value list = Value::list();
    const int day = dayOf(user);
    for (const Value& match : matches(user)) {
        const int id = day * idsOfDay + int(list.size()) + 1;
        const Value quiz{{"quiz_id", id}, {"left_id", club(match["left"], day)},
            {"right_id", club(match["right"], day)}, {"result", resultOf(user, id, startOf(match, day))}};
        for (const std::string_view side : {"left", "right"})
            quiz.set(side, begun(records(user), side, Value::record())[std::to_string(id)]);
        list.push(quiz);
    }
    return list;
}

// --- tickets

bool canTakeTicket(const User& user)
{
    return !user.today()["xmas_ticket"];
}

Value takeTicket(const User& user, const Value&)
{
    needsEvent(user, event_ids::quiz);
    require(canTakeTicket(user), Refusal::rewardIsTaken);
    user.today().set("xmas_ticket", true);
    user.give(ticket, int(setting("quiz_times")));
    return {{"ticket_count", user.count(ticket)}};
}

Value show(const User& user, const Value&)
{
    needsEvent(user, event_ids::quiz);
    return {{"tickets_count", user.count(ticket)}, {"can_get_ticket", canTakeTicket(user)},
        {"user_quiz_list", quizzes(user)}};
}

// --- bets

void bet(const User& user, const Value& quiz, std::string_view side)
{
    require(!quiz[side], Refusal::quizLimitReached);
    user.pay(ticket, 1, Refusal::notEnoughQuizTickets);
    records(user)[side].set(quiz["quiz_id"].text(), 1);
}

Value takeBets(const User& user, const Value& request)
{
    needsEvent(user, event_ids::quiz);
    const Value open = quizzes(user);
    for (const Value& wanted : request["quiz_list"]) {
        const Value quiz = require(find(open, "quiz_id", wanted["quiz_id"].number()), Refusal::noSuchEvent);
        const Value match = matches(user).at(std::size_t(quiz["quiz_id"].integer() % idsOfDay));
        require(user.now() < startOf(match, dayOf(user)), Refusal::quizIsClosed);
        for (const std::string_view side : {"left", "right"})
            if (wanted[side].integer() == 1)
                bet(user, quiz, side);
    }
    return {{"ticket_count", user.count(ticket)}};
}

// --- rewards

bool isRight(const Value& quiz)
{
    return (quiz["result"] == Value(left) && quiz["left"])
        || (quiz["result"] == Value(right) && quiz["right"]);
}

Value rewardFor(int rightBets)
{
    const Value row = table("operations_quiz")[rightBets];
    const Value rewards = amounts(row["item"], row["num"]);
    if (row["diamond"])
        rewards.push({{"res_id", id::giftDiamonds}, {"res_val", row["diamond"]}});
    return rewards;
}

// One for each match that he was right about, also while others are still to be played. Who was right about
// none is told so, too.
Value takeRewards(const User& user, const Value&)
{
    needsEvent(user, event_ids::quiz);
    const Value all = quizzes(user), items = Value::list();
    const int rightBets = int(std::count_if(all.begin(), all.end(), isRight));
    const bool isOver = std::all_of(all.begin(), all.end(), [](const Value& quiz) { return quiz["result"]; });
    const int before = records(user)["rewarded"].integer();
    require(isOver || rightBets == 0 || rightBets > before, Refusal::rewardIsTaken);
    for (int n = before + 1; n <= rightBets; ++n)
        for (const Value& reward : rewardFor(n))
            items.push(reward);
    records(user).set("rewarded", isOver ? 0 : rightBets);
    if (isOver)
        records(user).set("day", std::max(dayOf(user) + 1, today(user)));
    return {{"items", user.give(addedUp(items))}};
}

const Handlers handlers{
    {"xmasquiz.XmasQuizInfoReq", show},
    {"xmasquiz.ConfirmQuizReq", takeBets},
    {"xmasquiz.QuizGetFreeTicketReq", takeTicket},
    {"xmasquiz.GetXmasQuizAwardReq", takeRewards},
};

}

}
