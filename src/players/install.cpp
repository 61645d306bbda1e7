#include "players/install.h"

#include "foundation/scene_manager.h"
#include "players/team_player_info.h"

void players::install()
{
    SceneManager::expectData(TeamPlayerInfo::lastPage);
    SceneManager::registerLayer<TeamPlayerInfo>("TeamPlayerInfo");
}
