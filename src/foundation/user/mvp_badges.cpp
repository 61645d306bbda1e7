/*
 * Looks up a player's badges in the kept reply that names their holders.
 */
#include "foundation/user/mvp_badges.h"

#include "foundation/data/match_teams.h"
#include "foundation/user/replies.h"

std::vector<int> getMVPInfo(const Value& player)
{
    return match_teams::badges(player, SceneManager::getKeepData("user.GetEastWestMvpInfoRes"));
}
