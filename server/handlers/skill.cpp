// The generals' skills, which players carry, the strategist's, and the players' own talents.
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

// --- the generals' skills

Value showSkills(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "skill_info_vec")}};
}

// The find gives the user's own stored record, so what the callers set on it changes the list
// itself.
Value ownSkill(const User& user, const Value& id)
{
    return require(
        find(user.list("skill", "skill_info_vec"), "skill_template_id", id.number()), Refusal::skillNotOwned);
}

// Tells both skills that have changed hands, the given one last.
Value giveSkill(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::sanguo);
    const Value player = request["role_template_id"], skill = ownSkill(user, request["skill_template_id"]);
    user.role(player.integer());
    require(canCarry(player, skill["skill_template_id"]), Refusal::skillDoesNotFitPosition);
    const Value changed = Value::list();
    // A player carries one skill at most. This search has to come before the new carrier is
    // written, or it could find the skill just given instead of the one to be released.
    const Value former = find(user.list("skill", "skill_info_vec"), "role_template_id", player.number());
    // When the player already carries this very skill, nothing is released; otherwise the reply
    // would list it twice.
    if (former && !former.is(skill)) {
        former.set("role_template_id", 0);
        changed.push(former);
    }
    // This overwrites any earlier carrier, so a skill moves straight from one player to another
    // without being taken back first.
    skill.set("role_template_id", player);
    changed.push(skill);
    return {{"skill_info_vec", changed}};
}

Value takeSkill(const User& user, const Value& request)
{
    const Value skill = ownSkill(user, request["skill_template_id"]);
    // Zero stands for a skill that nobody carries. Without the first test, a request naming player
    // 0 would match such a skill.
    require(skill["role_template_id"].number() > 0
            && skill["role_template_id"].number() == request["role_template_id"].number(),
        Refusal::badRequest);
    skill.set("role_template_id", 0);
    return {{"skill_info_vec", Value::list({skill})}};
}

// One soul at a time, whatever the request says.
Value raiseSkill(const User& user, const Value& request)
{
    const Value skill = ownSkill(user, request["skill_template_id"]), levels = table("skill_up");
    const int id = skill["skill_template_id"].integer(), highest = int(levels.size());
    int level = skill["level"].integer();
    // Asked before anything is paid, so a skill at the top costs neither gold nor a soul.
    require(level < highest, Refusal::skillLevelIsHighest);
    // Gold is charged once, by the level the skill has now, even if the soul lifts it over several
    // levels.
    user.pay(id::gold, levels[level]["gold"].integer());
    // The skill's template id is also the id of the soul that is paid and the key of its row in
    // `item`.
    user.pay(id, 1);
    double experience = skill["exp"].number() + table("item")[id]["PARAMETER"].number();
    // Each row holds the experience needed to leave that level, and the rest carries over. With 30
    // stored, a soul worth 50, and rows of 40 and 60, the 80 become one level and 40 left, which
    // is short of 60.
    for (; level < highest && experience >= levels[level]["exp"].number(); ++level)
        experience -= levels[level]["exp"].number();
    skill.set("level", level);
    // At the highest level the remaining experience is dropped.
    skill.set("exp", level < highest ? experience : 0);
    return {{"skill_info", skill}};
}

// --- the strategist's

Value showStrategist(const User& user, const Value&)
{
    return {{"skill_info_vec", user.list("skill", "strategist_skill_vec")}};
}

// The first fragments teach it, further ones raise it.
Value raiseStrategist(const User& user, const Value& request)
{
    const int id = request["skill_template_id"].integer();
    const Value row = require(table("military")[id], Refusal::noSuchSkill), levels = table("skill_up");
    require(user.info()["level"].number() >= row["UNLOCK"].number(), Refusal::strategistSkillIsLocked);
    const Value known = find(user.list("skill", "strategist_skill_vec"), "skill_template_id", id);
    // A skill still at level 0 gets 1 here, so teaching and raising take the same path.
    const int next = known["level"].integer() + 1;
    require(next <= int(levels.size()), Refusal::skillLevelIsHighest);
    // The price stands in the row of the level to be reached, whereas raiseSkill reads the row of
    // the level being left.
    user.pay(id, levels[next]["Guardian_exp"].integer());
    known.set("level", next);
    return {{"skill_info", known}};
}

// --- the players' talents

Value raiseTalent(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::talents);
    const Value role = user.role(request["role_template_id"].integer());
    const Value talent
        = require(find(role["passive_skill_vec"], "skill_template_id", request["skill_template_id"].number()),
            Refusal::badRequest);
    const int level = talent["level"].integer();
    // The next row serves twice: its absence marks the highest level, and it names the player
    // level needed. The gold comes from the present level's row.
    const Value next = require(table("passive_skill_up")[level + 1], Refusal::talentLevelIsHighest);
    require(role["level"].number() >= next["lev_limit"].number(), Refusal::talentNeedsPlayerLevel);
    user.pay(id::gold, table("passive_skill_up")[level]["gold"].integer());
    // The talent is part of the player's record, so the role told below already shows the new
    // level.
    talent.set("level", level + 1);
    return {{"role_info", user.told(role)}};
}

const Handlers handlers{
    {"skill.SkillInfoReq", showSkills},
    {"skill.ActivateSkillReq", giveSkill},
    {"skill.DeactivateSkillReq", takeSkill},
    {"skill.UpgradeSkillReq", raiseSkill},
    {"skill.MilitarySkillInfoReq", showStrategist},
    {"skill.UpgradeMilitarySkillReq", raiseStrategist},
    {"skill.UpgradePassiveSkillReq", raiseTalent},
};

}

}
