// Above the court: who plays whom, the score, the clocks, and how each team attacks.
#pragma once

#include <array>

#include "engine/widgets/image.h"
#include "match/court/match.h"

class ScoreBoard {
public:
    ScoreBoard(const Widget& matchLayout, const court::Match& match);

    void showTactics(int team, int tacticsId);
    void update(); // every frame

    struct Side {
        Widget &name, &score;
        Image &logo, &tactics; // can be tapped
    };
    std::array<Side, 2> sides; // by team

private:
    void showTeam(int team);

    const court::Match& match;
    Widget &quarter, &matchTime, &shotTime;
};
