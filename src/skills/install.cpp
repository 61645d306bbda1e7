#include "skills/install.h"

#include "foundation/scene_manager.h"
#include "skills/catalogue/illustration_layer.h"
#include "skills/military_layer.h"
#include "skills/skill_layer.h"
#include "skills/tactics/old_tactics_layer.h"
#include "skills/tactics/tactics_train_layer.h"
#include "skills/team_player_change_skill.h"

void skills::install()
{
    SceneManager::registerScene<SkillLayer>(scene_mode::skill);
    SceneManager::registerScene<TacticsTrainLayer>(scene_mode::tactics);
    SceneManager::registerScene<IllustrationLayer>(scene_mode::illustration);
    SceneManager::registerLayer<MilitaryLayer>("military_layer");
    SceneManager::registerLayer<OldTacticsLayer>("old_tactics_layer");
    SceneManager::registerLayer<TeamPlayerChangeSkill>("TeamPlayerChangeSkill");
}
