/*
 * Collects the jumpers and shot blockers of one contest in fixed arrays of borrowed pointers,
 * whose counts alone say which entries hold.
 */
#include "match/court/contest.h"

#include "match/court/player.h"

namespace court {

bool Contest::competeReboundWinner(Player& player)
{
    if (rebounders == jumping.size() || (rebounders == 1 && jumping[0]->team_id == player.team_id))
        return false;
    jumping[rebounders++] = &player;
    return true;
}

void Contest::addCapper(Player& player)
{
    // A sixth blocker is dropped without a word.
    if (cappers < blocking.size())
        blocking[cappers++] = &player;
}

Player* Contest::getCapper(const Player& shooter, int position) const
{
    Player* nearest = nullptr;
    for (std::size_t n = 0; n < cappers; ++n) {
        Player* const player = blocking[n];
        if (player->position_id == position)
            return player;
        // Of equally near blockers the first added stays.
        if (!nearest || vec::distance(player->pos, shooter.pos) < vec::distance(nearest->pos, shooter.pos))
            nearest = player;
    }
    return nearest;
}

}
