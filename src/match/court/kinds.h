// The kinds of match and the states that one goes through. Others store and compare the numbers.
#pragma once

namespace court {

enum class MATCH_MODE {
    JRV = 1,   // a stage of the league campaign
    SANGUO,    // one of the Three-Kingdoms campaign
    PVP,       // the arena, and replays of it
    EAST_WEST, // the all-star challenge
    Challenge, // robbing and revenge among the drink factories
    DEMO,      // the tutorial's first match
    TRIAL,     // the weekly trial
    BB,        // the back-to-back ladder
    LEAGUE,    // the league contest
    GOD_EQUIP, // snatching god equipment
    VIP_TRIAL,
};

// Whether the server has decided it and sent the whole report. The client decides all others, turn by turn.
inline bool isPVPMatch(MATCH_MODE mode)
{
    using enum MATCH_MODE;
    return mode == PVP || mode == Challenge || mode == LEAGUE || mode == GOD_EQUIP;
}

// Players leave their places for the jump ball once the status has reached `normal`.
enum class MatchStatus {
    prepare_tipoff = 0,
    tipoff = 10,
    normal = 20,
    dead_ball = 30,
    server = 40, // a throw-in
    quarter_finish = 50,
    skip2_key_turn = 60,
};

// What the user sees between two quarters.
enum class QUARTER_SKIP {
    HAS_ALL = 1, // the quarter's name, after a second
    NO_ANIM,
    NO_DELAY, // its name, at once
    NO_ALL,
};

enum class Status {
    prepare_tipoff = 0,
    tipoff = 10,
    tipoff_jump = 11,
    stand = 20,
    runoff = 30, // plays as the match goes: runs, dribbles, guards, chases the ball
    pass = 40,
    wait2receive = 50,
    wait = 60,
    jumpShoot = 70,
    dunk = 80,
    screen = 90,
    beScreened = 100,
    box_out = 110,
    rebound = 120,
    jumpBlock = 130,
    jumpBlockDunk = 140,
    steal = 150,
    // A skill that is the player's own, with a clip for it.
    skillBackShoot = 160,
    skillLayup = 165,
    skillShoot = 170,
    skillDunk = 175,
    skillWithBall = 180,
    skillWithoutBall = 190,
    stun = 300,
    layup = 310,
};

}
