// The set plays. A play leads the five attackers through a few steps, and says at each who has the ball.
#pragma once

#include <array>
#include <cstddef>
#include <map>
#include <span>
#include <vector>

#include "core/value.h"
#include "engine/pictures/geometry.h"

namespace court {

struct Spot {
    Vec2 at;         // on the court, for team 0
    int screens = 0; // the slot of the opponent to set a screen on, from 1; 0 for none
};
using Spots = std::array<Spot, 5>; // by position: C, PF, SF, SG, PG

struct Play {
    struct Step {
        Spots spots;
        int holder = 0; // the position that is to have the ball
    };
    std::vector<Step> steps; // never empty

    // Steps count from 1. After the last one the players go back to where they began.
    const Step& at(int step) const
    {
        const auto place = std::size_t(step) - 1;
        return steps[place < steps.size() ? place : 0];
    }
    bool isKeyPlayer(int position) const; // has the ball at some step
};

class Formations {
public:
    // The documents of the six families of plays, in their order. Each is a record of plays by number, with
    // the defenders' spots under "def":
    //     {"3": {"name": "低位", "pos": [[], [six points], ...]}, "def": {"pos": [[five points]]}}
    // The first frame is a placeholder. Points stand in the order PF, C, SF, SG, PG, ball.
    explicit Formations(std::span<const Value> documents);

    // By the id that a turn's report gives: 203 is play 3 of the second family. For an id without a play it
    // is the first play of all, since reports come from servers, too.
    const Play& play(int runoff) const;
    const Spots& defence(int runoff) const;

private:
    struct Family {
        std::map<int, Play> plays;
        Spots defence;
    };
    const Family* family(int runoff) const;

    std::vector<Family> families;
};

}
