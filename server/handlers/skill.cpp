// The generals' skills, which players carry, and the strategist's.
#include "server/handlers.h"

namespace server {

namespace {

Value showSkills(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "skill_info_vec")}};
}

Value showStrategist(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "strategist_skill_vec")}};
}

const Handlers handlers{
    {"skill.SkillInfoReq", showSkills},
    {"skill.MilitarySkillInfoReq", showStrategist},
};

}

}
