/*
 * Moves a team's staged players to where their slots put them, and tells newcomers from those
 * already playing by y alone, as the last seating left it.
 */
#include "match/simulation/seating.h"

namespace simulation {

namespace {

// Court units.
constexpr double halfHeight = 400;
constexpr double parked = -2 * halfHeight; // nobody who plays is as far out as this
constexpr double benchY = -4 * halfHeight;
// Lies above `parked`, -416 against -800, so somebody who has just entered is not brought in again
// at the next seating.
constexpr double entranceY = -halfHeight - 16;
constexpr double entranceGap = 50;

void enterCourt(CourtPlayer& player, double x)
{
    player.place(x, entranceY);
    player.runOff();
    player.update(0);
}

void leaveCourt(CourtPlayer& player)
{
    player.loseBall();
    player.place(0, benchY);
    player.update(0);
}

}

void seatPlayers(CourtTeam& team, const std::vector<Seat>& seats, bool serverDecided, bool updatePanels)
{
    constexpr int onCourt = 5;
    const double side = team.teamId() == 1 ? -1 : 1;
    int entering = 0;
    int slot = 0;
    for (const Seat& seat : seats) {
        ++slot;
        CourtPlayer& player = team.seat(slot, seat.oriSlot);
        if (!player.isReal())
            continue;
        if (!serverDecided)
            player.setSkillCooldown(seat.skillCooldown);
        if (slot > onCourt) {
            leaveCourt(player);
            continue;
        }
        // Two newcomers of team 1 get x -50 and -100, those of team 0 get 50 and 100.
        if (player.y() <= parked)
            enterCourt(player, ++entering * entranceGap * side);
        player.setPositionId(slot - 1);
        if (updatePanels)
            team.updateSkillPanel(slot);
    }
}

}
