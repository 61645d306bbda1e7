/*
 * Ties the guild's scenes and popups to the modes and names by which the rest of the game opens
 * them. It has to run before the first of them is opened, as SceneManager learns of these classes
 * here.
 */
#include "guild/install.h"

#include "foundation/scenes/scene_manager.h"
#include "guild/board/guild_log_layer.h"
#include "guild/board/guild_message_layer.h"
#include "guild/board/guild_notice_layer.h"
#include "guild/gifts/guild_sponsor_layer.h"
#include "guild/gifts/guild_sponsor_topten_layer.h"
#include "guild/guild_apply_layer.h"
#include "guild/guild_level_explain_layer.h"
#include "guild/guild_managerment_layer.h"
#include "guild/guild_member_layer.h"
#include "guild/guild_scene.h"
#include "guild/guild_set_layer.h"
#include "guild/no_guild_scene.h"

void guild::install()
{
    SceneManager::registerScene<GuildScene>(scene_mode::guild);
    SceneManager::registerScene<NoGuildScene>(scene_mode::noGuild);
    // The names are plain text, which the compiler doesn't compare with those at the callers. They
    // follow no common style, so guildLogLayer and guild_message_layer must be written exactly so
    // in openLayer(), and a new spelling has to be changed in both places.
    SceneManager::registerLayer<GuildApplyLayer>("guildApplyLayer");
    SceneManager::registerLayer<GuildLevelExplainLayer>("guild_level_explain_layer");
    SceneManager::registerLayer<GuildLogLayer>("guildLogLayer");
    SceneManager::registerLayer<GuildManagermentLayer>("guildManagermentLayer");
    SceneManager::registerLayer<GuildMemberLayer>("guildMemberLayer");
    SceneManager::registerLayer<GuildMessageLayer>("guild_message_layer");
    SceneManager::registerLayer<GuildNoticeLayer>("guild_notice_layer");
    SceneManager::registerLayer<GuildSetLayer>("guild_set_layer");
    SceneManager::registerLayer<GuildSponsorLayer>("guild_sponsor_layer");
    SceneManager::registerLayer<GuildSponsorToptenLayer>("guild_sponsor_topten_layer");
}
