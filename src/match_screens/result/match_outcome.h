// The match that has just been played, as its result pages and its statistics tell it. Teams are counted from
// 0: the first one is that of the match report, whichever of them is the user's.
#pragma once

#include <array>
#include <string>

#include "core/value.h"
#include "engine/widgets/widget.h"
#include "match/court/kinds.h"
#include "match_screens/box_score.h"

struct MatchOutcome {
    MatchOutcome(court::MATCH_MODE mode, Value settlement);

    court::MATCH_MODE mode;
    Value settlement; // what the server gives for it; nothing when it has decided the match itself
    std::array<std::string, 2> names;
    std::array<int, 2> clubs;
    match_screens::BoxScore score;
    Value input; // both teams as they were described to the simulation
    Value loot;  // what was taken from another user: the number of drinks, or a list of {res_id, res_val}

    bool firstWon() const { return score.scores[0] > score.scores[1]; }
    bool isUsers(int team) const;
    bool userWon() const { return isUsers(firstWon() ? 0 : 1); }
    int stars() const;             // 0 to 3
    double roleExperience() const; // for each of the user's players
    Value general() const;         // whose soul has been won; nothing without one

    // Players stand in their slots from 1 to 10, as the match began.
    static constexpr int slots = 10;
    int player(int team, int slot) const; // his id, 0 for nobody
    const match_screens::PlayerScore& scoreOf(int team, int slot) const;
    Value described(int team, int slot) const; // his part of the input
};

// Names, badges and scores. The widgets of the scores are called otherwise in the statistics.
void showTeams(const Node& page, const MatchOutcome& match, std::string_view firstScore = "Point_Player",
    std::string_view secondScore = "Point_Enemy");
// A player's portrait, stars and level, in the frame of his training.
void showHead(Widget& card, const MatchOutcome& match, int team, int slot);
