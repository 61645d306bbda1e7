#include "events/install.h"

#include "events/achievement_layer.h"
#include "events/activity/activitie_layer.h"
#include "events/activity/activitie_main_layer.h"
#include "events/activity/activitie_public_layer.h"
#include "events/carnival/scroll_activitie_main_layer.h"
#include "events/check_in/checkin_layer.h"
#include "events/mail_layer.h"
#include "events/seasons/christmas_layer.h"
#include "events/seasons/new_year_layer.h"
#include "events/task_layer.h"
#include "foundation/scenes/scene_manager.h"

void events::install()
{
    SceneManager::registerLayer<AchievementLayer>("achievement_layer");
    SceneManager::registerLayer<ActivitieLayer>("activitie_layer");
    SceneManager::registerLayer<ActivitieMainLayer>("activitie_main_layer");
    SceneManager::registerLayer<ActivitiePublicLayer>("activitie_public_layer");
    SceneManager::registerLayer<CheckinLayer>("checkin_layer");
    SceneManager::registerLayer<MailLayer>("mail_layer");
    SceneManager::registerLayer<ScrollActivitieMainLayer>("scroll_activitie_main_layer");
    SceneManager::registerLayer<TaskLayer>("task_layer");
    SceneManager::registerLayer<ChristmasLayer>("XMAS_activitie_mian_layer");
    SceneManager::registerLayer<NewYearLayer>("NY_activitie_mian_layer");
}
