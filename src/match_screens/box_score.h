// Who did what in a finished match: minutes, points, shots, assists, steals, blocks, rebounds and skills of
// every player, counted from the match's report.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "core/value.h"
#include "match/simulation/records.h"

namespace match_screens {

struct PlayerScore {
    double time = 0; // minutes on court
    int score = 0;   // points
    // Shots made and tried: for two points, for three, dunks.
    int hit = 0, shoot = 0;
    int hit3 = 0, shoot3 = 0;
    int hit_dunk = 0, shoot_dunk = 0;
    int assists = 0;
    int steal = 0;
    int cap = 0; // blocked shots
    int rebound_atk = 0, rebound_def = 0;
    int nSkill = 0; // skills cast
};

struct BoxScore {
    std::array<std::vector<int>, 2> players; // ids by slot, as the match began; 0 for nobody
    std::array<int, 2> scores{};
    std::array<std::map<int, PlayerScore>, 2> personal_datas; // by player id
};

// The set plays are the table `tac_runoff`, whose Play_Sequence tells who had the ball.
BoxScore analysis(const simulation::MatchReport& report, const Value& setPlays);
BoxScore analysis(const simulation::MatchReport& report); // by the game's own table

}
