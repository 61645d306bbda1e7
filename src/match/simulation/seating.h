// After every turn the court seats its players by the slots that the match gives them.
#pragma once

#include <vector>

#include "match/simulation/records.h"

namespace simulation {

// A player as the court stages him.
class CourtPlayer {
public:
    virtual ~CourtPlayer() = default;
    virtual bool isReal() const = 0; // and no empty place on a short bench
    virtual double y() const = 0;
    virtual void place(double x, double y) = 0;
    virtual void runOff() = 0; // takes part in the set play from now on
    virtual void update(double seconds) = 0;
    virtual void setPositionId(int position) = 0;    // from 0
    virtual void setSkillCooldown(double turns) = 0; // nothing for players without a skill
    virtual void loseBall() = 0; // to who comes on for him; nothing when he doesn't hold it
};

class CourtTeam {
public:
    virtual ~CourtTeam() = default;
    virtual int teamId() const = 0; // 0 or 1
    // The player who started in that slot takes this one now: 1 to 5 on the court, from 6 on the bench.
    virtual CourtPlayer& seat(int slot, int oriSlot) = 0;
    virtual void updateSkillPanel(int slot) = 0; // nothing for teams without panels
};

struct Seat {
    int oriSlot = 0;
    double skillCooldown = 0;
};

void seatPlayers(CourtTeam& team, const std::vector<Seat>& seats, bool serverDecided, bool updatePanels);

}
