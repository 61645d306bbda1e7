/*
 * Registers two scenes by mode and one layer by name, which has to happen before the scene manager
 * is asked for them.
 */
#include "skills/install.h"

#include "foundation/scenes/scene_manager.h"
#include "skills/skill_layer.h"
#include "skills/tactics/tactics_train_layer.h"
#include "skills/team_player_change_skill.h"

void skills::install()
{
    SceneManager::registerScene<SkillLayer>(scene_mode::skill);
    SceneManager::registerScene<TacticsTrainLayer>(scene_mode::tactics);
    SceneManager::registerLayer<TeamPlayerChangeSkill>("TeamPlayerChangeSkill");
}
