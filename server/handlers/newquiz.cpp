// The sports quiz. Each day users are asked how some matches will end, and whatever else stands in the
// program. They stake tickets on either side until it starts, others do so too, and that moves the odds. When
// it is over, quiz points come to the winners by mail.
#include <algorithm>
#include <cmath>

#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/ids.h"
#include "server/mails.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int ticket = id::quizTicket;
constexpr int ticketsPerStep = 5;                           // and quiz, of the column `gamble` for VIPs
constexpr double hour = 3600;                               // in seconds
constexpr double shownAround = 18 * hour, lasts = 2 * hour; // before and after its start
constexpr int left = 1, right = 2;

constexpr double one = 10000; // as odds are told
constexpr double share = 0.95, lowestOdds = 1.05, highestOdds = 20;
constexpr int othersStake = 24; // tickets at most, between two looks

// --- the quizzes

Value kept(const User& user)
{
    return begun(user.world["newquiz"], "quiz_list", Value::list());
}

// So that all meet in turn. With up to five matches in the program, no club plays twice a day.
void pairClubs(const Value& quiz, int ofDay, std::size_t n)
{
    constexpr int clubs = 30, betweenGuests = 6, toHome = 3;
    const int guest = ofDay * 7 + int(n) * betweenGuests;
    quiz.set("left_id", guest % clubs + 1);
    quiz.set("right_id", (guest + toHome) % clubs + 1);
}

void setOdds(const Value& quiz)
{
    const double forLeft = quiz["left_pool"].number(), forRight = quiz["right_pool"].number();
    const auto odds = [all = forLeft + forRight](double pool) {
        return std::round(std::clamp(share * all / pool, lowestOdds, highestOdds) * 100) * one / 100;
    };
    quiz.set("left_odds", odds(forLeft));
    quiz.set("right_odds", odds(forRight));
}

void addQuiz(const User& user, int ofDay, std::size_t n)
{
    constexpr double mostOfDay = 100;
    const Value planned = user.world["newquiz"]["program"].at(n);
    const double id = ofDay * mostOfDay + double(n);
    const double start = Clock::timeOn(ofDay, planned["hour"].number());
    if (std::abs(start - user.now()) > shownAround || find(kept(user), "quiz_id", id))
        return;
    const Value quiz = planned.copy();
    quiz.set("quiz_id", id);
    quiz.set("start_time", start);
    quiz.set("create_time", start - shownAround);
    if (!quiz["left_id"])
        pairClubs(quiz, ofDay, n);
    setOdds(quiz);
    kept(user).push(quiz);
}

// Favourites win more often.
void decide(const User& user, const Value& quiz)
{
    if (quiz["result"] || user.now() < quiz["start_time"].number() + lasts)
        return;
    const double forLeft = quiz["left_pool"].number(), all = forLeft + quiz["right_pool"].number();
    quiz.set("result", user.world.chance.random() * all < forLeft ? left : right);
}

// Of quizzes or bets, the oldest of which come first. Who has won has had his mail by then.
void forgetOld(const User& user, const Value& list, std::string_view time)
{
    while (!list.empty() && list.at(1)[time].number() < user.now() - 2 * shownAround)
        list.removeAt(1);
}

Value quizzes(const User& user)
{
    forgetOld(user, kept(user), "start_time");
    forgetOld(user, user.list("newquiz", "bet_list"), "bet_time");
    const int today = user.world.clock.today();
    for (const int ofDay : {today - 1, today, today + 1})
        for (std::size_t n = 1; n <= user.world["newquiz"]["program"].size(); ++n)
            addQuiz(user, ofDay, n);
    const Value shown = Value::list();
    for (const Value& quiz : kept(user))
        if (std::abs(quiz["start_time"].number() - user.now()) <= shownAround) {
            decide(user, quiz);
            shown.push(quiz);
        }
    return shown;
}

Value wanted(const User& user, const Value& request)
{
    needsEvent(user, event_ids::quiz);
    return require(find(quizzes(user), "quiz_id", request["quiz_id"].number()), Refusal::noSuchEvent);
}

bool takesStakes(const User& user, const Value& quiz)
{
    return user.now() < quiz["start_time"].number();
}

// They follow the crowd. So, on average, both sides keep their share, and with it their chance to win:
// whoever has staked gains nothing by looking on.
void letOthersStake(const User& user, const Value& quiz)
{
    for (int tickets = user.world.chance.random(0, othersStake); tickets > 0; --tickets) {
        const double forLeft = quiz["left_pool"].number(), all = forLeft + quiz["right_pool"].number();
        const std::string_view pool = user.world.chance.random() * all < forLeft ? "left_pool" : "right_pool";
        quiz.set(pool, quiz[pool].number() + 1);
    }
    setOdds(quiz);
}

// --- the user's bets

Value betsOn(const User& user, const Value& quiz)
{
    const Value bets = Value::list();
    for (const Value& bet : user.list("newquiz", "bet_list"))
        if (bet["quiz_id"] == quiz["quiz_id"])
            bets.push(bet);
    return bets;
}

int limit(const User& user)
{
    return ticketsPerStep * user.vipAllows("gamble");
}

// What only the server has to know is left out.
Value without(const Value& record, std::initializer_list<std::string_view> fields)
{
    const Value rest = record.copy();
    for (const std::string_view field : fields)
        rest.set(field, {});
    return rest;
}

Value told(const User& user, const Value& quiz)
{
    const Value bets = Value::list(), stakes[]{Value::list(), Value::list()};
    for (const Value& bet : betsOn(user, quiz)) {
        bets.push(without(bet, {"quiz_id", "is_over"}));
        stakes[bet["side"].integer() - left].push({{"con_count", bet["bet_count"]}, {"odds", bet["odds"]}});
    }
    const Value told = without(quiz, {"hour", "left_pool", "right_pool"});
    told.set("can_confirm", takesStakes(user, quiz));
    told.set("bet_list", bets);
    told.set("left_confirm", stakes[0]);
    told.set("right_confirm", stakes[1]);
    return told;
}

Value showQuizzes(const User& user, const Value&)
{
    needsEvent(user, event_ids::quiz);
    const Value list = Value::list();
    for (const Value& quiz : quizzes(user))
        list.push(told(user, quiz));
    return {{"quiz_list", list}, {"ticket_count", user.count(ticket)}, {"bet_limit", limit(user)}};
}

Value showOdds(const User& user, const Value& request)
{
    const Value quiz = wanted(user, request);
    if (takesStakes(user, quiz))
        letOthersStake(user, quiz);
    return {{"quiz_info", told(user, quiz)}};
}

void bet(const User& user, const Value& quiz, int side, int tickets)
{
    if (tickets == 0)
        return;
    const std::string name = side == left ? "left_" : "right_";
    user.list("newquiz", "bet_list")
        .push({{"quiz_id", quiz["quiz_id"]}, {"side", side}, {"bet_time", user.now()}, {"bet_count", tickets},
            {"odds", quiz[name + "odds"]}, {"rule_desc", quiz[name + "desc"]},
            {"quiz_type", quiz["quiz_type"]}});
    // The odds follow when they are next asked for.
    quiz.set(name + "pool", quiz[name + "pool"].number() + tickets);
}

Value stake(const User& user, const Value& request)
{
    const Value quiz = wanted(user, request);
    require(takesStakes(user, quiz), Refusal::quizIsClosed);
    const double forLeft = request["left_count"].integer(), forRight = request["right_count"].integer();
    require(forLeft >= 0 && forRight >= 0 && forLeft + forRight > 0, Refusal::badRequest);
    double placed = forLeft + forRight;
    for (const Value& earlier : betsOn(user, quiz))
        placed += earlier["bet_count"].number();
    require(placed <= limit(user), Refusal::quizLimitReached);
    user.pay(ticket, int(forLeft + forRight), Refusal::notEnoughQuizTickets);
    bet(user, quiz, left, int(forLeft));
    bet(user, quiz, right, int(forRight));
    return {{"ticket_count", user.count(ticket)}, {"quiz_info", told(user, quiz)}};
}

// --- what they bring

// Rounded up for each bet, as the user has seen it.
int payout(const Value& bet)
{
    const double points = bet["bet_count"].number() * bet["odds"].number() * setting("gamble_rate");
    return int(std::ceil(points / one));
}

void tellResult(const User& user, const Value& quiz)
{
    int points = 0;
    for (const Value& bet : betsOn(user, quiz)) {
        bet.set("is_over", true);
        if (bet["side"] == quiz["result"])
            points += payout(bet);
    }
    const Value prize = Value::list();
    if (points > 0)
        prize.push({{"item_id", id::quizPoints}, {"item_num", points}});
    sendMail(user, points > 0 ? mail_ids::quizWon : mail_ids::quizLost,
        {quiz["left_id"], quiz["right_id"], quiz["quiz_type"], quiz["left_name"].text(),
            quiz["right_name"].text(), quiz["type_name"].text()},
        prize);
}

const Handlers handlers{
    {"newquiz.NewQuizInfoReq", showQuizzes},
    {"newquiz.NewQuizOddsReq", showOdds},
    {"newquiz.NewQuizConfirmReq", stake},
};

const Happening results([](const User& user) {
    for (const Value& bet : user.list("newquiz", "bet_list"))
        if (!bet["is_over"]) {
            const Value quiz = find(kept(user), "quiz_id", bet["quiz_id"].number());
            decide(user, quiz);
            if (quiz["result"])
                tellResult(user, quiz);
        }
});

}

}
