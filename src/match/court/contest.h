// Who fights for the ball in the air: those who jump for a rebound, one of each team, and the defenders who
// may block a shot. The turn's record says which of them gets it.
#pragma once

#include <array>
#include <cstddef>

namespace court {

class Player;

class Contest {
public:
    bool competeReboundWinner(Player& player); // whether he may jump
    std::size_t rebounder_number() const { return rebounders; }
    void resetReboundWinnerInfo() { rebounders = 0; }

    void addCapper(Player& player);
    void resetCapperInfo() { cappers = 0; }
    // The one in that position (from 0), or else the nearest to the shooter; none without candidates.
    Player* getCapper(const Player& shooter, int position) const;

    void clear() { rebounders = cappers = 0; }

private:
    std::array<const Player*, 2> jumping{};
    std::size_t rebounders = 0;
    std::array<Player*, 5> blocking{};
    std::size_t cappers = 0;
};

}
