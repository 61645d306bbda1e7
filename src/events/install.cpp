#include "events/install.h"

#include "events/achievement_layer.h"
#include "events/mail_layer.h"
#include "events/task_layer.h"
#include "foundation/scene_manager.h"

void events::install()
{
    SceneManager::registerLayer<MailLayer>("mail_layer");
    SceneManager::registerLayer<TaskLayer>("task_layer");
    SceneManager::registerLayer<AchievementLayer>("achievement_layer");
}
