#include "guild/install.h"

#include "foundation/scene_manager.h"
#include "guild/guild_scene.h"
#include "guild/guild_sponsor_layer.h"
#include "guild/guild_sponsor_topten_layer.h"
#include "guild/no_guild_scene.h"

void guild::install()
{
    SceneManager::registerScene<GuildScene>(scene_mode::guild);
    SceneManager::registerScene<NoGuildScene>(scene_mode::noGuild);
    SceneManager::registerLayer<GuildSponsorLayer>("guild_sponsor_layer");
    SceneManager::registerLayer<GuildSponsorToptenLayer>("guild_sponsor_topten_layer");
}
