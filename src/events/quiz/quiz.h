// The sports quiz: two clubs, or two answers to another question, and tickets that the user stakes on either.
// A quiz is a record as the server tells it; odds come times 10000.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"

namespace quiz {

enum class Side { left = 1, right = 2 }; // as results and bets name them

// A field that each side has: of(quiz, Side::left, "odds") is its left_odds.
Value of(const Value& quiz, Side side, std::string_view field);

bool isMatch(const Value& quiz); // of two clubs; the left one is the guest
bool isDecided(const Value& quiz);
bool hasWon(const Value& quiz, Side side);
// "已结束", or that it is under way; nothing before that.
std::string standing(const Value& quiz, double now);

// --- how it is called
std::string name(const Value& quiz, Side side);
std::string title(const Value& quiz);                            // "黑鹳(客) VS 长空鹰(主)"
std::string typeName(const Value& quiz, const Value& type);      // "让分胜负"
std::string choice(const Value& description, const Value& odds); // "主队胜(收益率:1.85)"
std::string points(double amount);                               // "51竞猜点"

// --- what tickets bring
struct Stakes {
    double tickets = 0, income = 0; // none for the side that has lost
};
Stakes stakes(const Value& quiz, Side side);
double payout(double tickets, const Value& odds); // if their side wins

// Quizzes from before the rules changed. Each of their tickets counts five times where tickets are shown; a
// bet paid 50 points at odds of 1.
bool isOld(const Value& quiz);
double shownTickets(const Value& quiz, const Value& tickets);
double betIncome(const Value& quiz, const Value& bet);

}
