/*
 * Works out what a talent's next level takes, and has the server grant it.
 */
#include "players/training/talents.h"

#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "players/role_update.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace talents {

Step stepFrom(const Value& talent)
{
    const double level = talent["level"].number();
    // The gold stands in the row of the present level, the limits in the row of the next. From
    // level 4 to 5, row 4 gives the price and row 5 the player's level and stars; without a row 5
    // there is no step.
    const Value next = global_data::passiveSkill_upgrade_data[level + 1];
    return {global_data::passiveSkill_upgrade_data[level]["gold"].number(), next["lev_limit"].number(),
        next["star"].number(), bool(next)};
}

bool canRise(const Value& talent, const Role& role)
{
    const Step step = stepFrom(talent);
    return step.exists && role.level() >= step.playerLevel && role.stars() >= step.stars;
}

bool raise(const Value& player, const Value& talent, const std::function<void()>& renewed)
{
    if (!Actions::UpgradePassiveSkillReq(player, talent["skill_template_id"]))
        return false;
    // The level is raised in the very record that was passed, so the caller's next look at the
    // player finds it.
    if (role_update::isAbout(player, SceneManager::getKeepData("UpgradePassiveSkillRes")))
        talent.set("level", talent["level"].number() + 1);
    else
        renewed();
    Actions::currencyReq(Value::list());
    return true;
}

void teachNext()
{
    if (GuideManager::isGuide(GuideManager::mode::gift_finish) && GuideManager::isScript())
        GuideManager::guideScript();
}

}
