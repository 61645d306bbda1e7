// The user's bets on one quiz, in the order in which he made them, and what each brings.
#pragma once

#include "core/value.h"
#include "foundation/basic_layer.h"

class QuizHistoryLayer : public BasicLayer {
public:
    QuizHistoryLayer(Value shownQuiz, bool hasEnded);

private:
    void showQuiz(const Widget& summary) const;
    double showBet(const Widget& row, std::size_t round, const Value& bet) const; // answers what it brings
    static void showNone(const Widget& row);

    const Value quiz;
    const bool ended; // else it tells what he can expect
};

void showQuizHistory(const Value& quiz, bool ended);
