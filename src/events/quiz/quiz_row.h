// A quiz in the list, with what the user has staked on it. Its buttons lead to a bet or to his bets so far.
#pragma once

#include <memory>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/widget.h"
#include "events/quiz/quiz.h"

struct QuizTickets {
    int held;    // by the user
    int perQuiz; // he may stake so many, on both sides together
    int vipLevel;
};

class QuizRow : public Widget {
public:
    QuizRow(Value shownQuiz, std::shared_ptr<QuizTickets> userTickets);

    const Value& record() const { return known; }
    int placed() const; // tickets, on both sides together
    QuizTickets& tickets() const { return *own; }

    void getTheLatestQuiz(); // its odds may have moved
    void stake(quiz::Side side, int count);

private:
    struct Half { // of the row
        quiz::Side side;
        quiz::Stakes stakes;
        Widget &button, &total, &income;
    };

    void showSide(quiz::Side side, std::string_view team, std::string_view logo);
    void showStart();
    void showStakes(const Half& half);
    void nameButtons();
    void update(const Value& latest);
    void updateQuizUI();
    void press(quiz::Side side);
    void showTipsQuiz(quiz::Side side);

    Value known;
    const std::shared_ptr<QuizTickets> own;
    Widget& row;
    Half left, right;
};
