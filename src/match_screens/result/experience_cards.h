// The user's players take in the experience of a match, one after the other: each card's bar fills, and its
// level rises with it.
#pragma once

#include <optional>

#include "engine/widgets/bars.h"
#include "match_screens/result/match_outcome.h"

class ExperienceCards {
public:
    ExperienceCards(const Node& page, const MatchOutcome& match); // both have to outlive them

    void update(double seconds); // in every frame
    bool haveLearnt() const { return !learner && revealed == MatchOutcome::slots; }

private:
    struct Learner {
        Widget& card;
        Widget& levelText;
        LoadingBar& bar;
        int level, firstLevel;
        double experience; // within the level
        double toCome;

        void learn(double amount);
        void rise();
        void show() const;
    };

    Widget& card(int slot) const;
    void revealNext();

    const Node& page;
    const MatchOutcome& match;
    int revealed = 0; // cards
    std::optional<Learner> learner;
};
