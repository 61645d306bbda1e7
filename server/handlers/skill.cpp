// The generals' skills, which players carry, the strategist's, and the players' own talents.
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int raisingTalents = 1109; // as a part of the game that is unlocked

Value showSkills(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "skill_info_vec")}};
}

Value showStrategist(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "strategist_skill_vec")}};
}

Value raiseTalent(const User& user, const Value& request)
{
    user.needsUnlocked(raisingTalents);
    const Value role = user.role(request["role_template_id"].integer());
    const Value talent
        = require(find(role["passive_skill_vec"], "skill_template_id", request["skill_template_id"].number()),
            Refusal::badRequest);
    const int level = talent["level"].integer();
    const Value next = require(table("passive_skill_up")[level + 1], Refusal::talentLevelIsHighest);
    require(role["level"].number() >= next["lev_limit"].number(), Refusal::talentNeedsPlayerLevel);
    user.pay(id::gold, table("passive_skill_up")[level]["gold"].integer());
    talent.set("level", level + 1);
    return {{"role_info", user.told(role)}};
}

const Handlers handlers{
    {"skill.SkillInfoReq", showSkills},
    {"skill.UpgradePassiveSkillReq", raiseTalent},
    {"skill.MilitarySkillInfoReq", showStrategist},
};

}

}
