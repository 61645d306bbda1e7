// The user's bets on one quiz, in the order in which he made them, and what each brings.
#pragma once

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class QuizHistoryLayer : public BasicLayer {
public:
    explicit QuizHistoryLayer(const Value& quizId);

private:
    void showQuiz(const Widget& summary) const;
    double showBet(const Widget& row, std::size_t round, const Value& bet) const; // answers what it brings
    static void showNone(const Widget& row);

    const Value quiz;
    const bool ended; // else the popup tells what he can expect
};

void showQuizHistory(const Value& quizId);
