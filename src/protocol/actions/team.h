// Requests about players, lineups, skills and tactics.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// --- players, by their template ids
inline const UserQuestion RoleInfoReq{"role.RoleInfoReq"};
// Only asks, so it may be repeated, unlike the upgrades below, which change the player.
inline const Repeatable PreviewNextStarReq{"role.PreviewNextStarReq", {"role_id"}};
inline constexpr Request UpgradeRoleQualityReq{"role.UpgradeRoleQualityReq", {"role_template_id"}};
inline constexpr Request EvolutionGpReq{"role.EvolutionGpReq", {"gp_id"}};
inline constexpr Request UseBigStarStone{"role.UseSuperStarStoneReq", {"role_id"}};
// The player comes last, after the part and the level: PracticeRoleReq(2, 5, 1001) sends apart 2,
// level 5 and role_template_id 1001. BreakThroughRoleReq keeps the same order.
inline constexpr Request PracticeRoleReq{"role.PracticeRoleReq", {"apart", "level", "role_template_id"}};
inline constexpr Request BreakThroughRoleReq{
    "role.BreakThroughRoleReq", {"apart", "level", "role_template_id"}};

// True without a request when all amounts are 0.
bool IncRolePowerReq(const Value& role, const Value& items);
bool IncRoleExpReq(const Value& role, const Value& items);

// --- the team
inline const Repeatable TeamInfoReq{"team.TeamInfoReq"};
inline const UserQuestion TacticsInfoReq{"tactics.TacticsInfoReq"};
inline const UserQuestion SkillInfoReq{"skill.SkillInfoReq"};
inline const Repeatable MilitarySkillInfoReq{"skill.MilitarySkillInfoReq"};
inline const Repeatable CreateTeamReq{"team.CreateTeamReq", {"team_id", "zone_id"}};
// Values are matched by position, so to leave one out in the middle pass an empty Value in its
// place. Dropping it would move the later ones onto the wrong fields.
inline constexpr Request TacticsStudyReq{
    "tactics.TacticsStudyReq", {"tactics_id", "pg", "pf", "sg", "sf", "c"}};
inline constexpr Request TacticsStudyCancelReq{"tactics.TacticsStudyCancelReq", {"tactics_id"}};
inline constexpr Request TacticsStudyFinishReq{"tactics.TacticsStudyFinishReq", {"tactics_id"}};
// Skill first, player second, and the same when deactivating.
inline constexpr Request ActivateSkillReq{
    "skill.ActivateSkillReq", {"skill_template_id", "role_template_id"}};
inline constexpr Request DeactivateSkillReq{
    "skill.DeactivateSkillReq", {"skill_template_id", "role_template_id"}};
inline constexpr Request UpgradeSkillReq{"skill.UpgradeSkillReq", {"skill_template_id", "soul_num"}};
// The reverse of ActivateSkillReq: the player comes first. UpgradePassiveSkillReq(1001, 30) sends
// role_template_id 1001 and skill_template_id 30, and swapped arguments still compile.
inline constexpr Request UpgradePassiveSkillReq{
    "skill.UpgradePassiveSkillReq", {"role_template_id", "skill_template_id"}};
inline constexpr Request UpgradeMilitarySkillReq{"skill.UpgradeMilitarySkillReq", {"skill_template_id"}};

// Parts of a lineup that aren't given stay as the server has them. Types in brackets are sent for those left
// out.
bool SaveTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {}); // ("kTeamAttack")
// To give a type but keep the tactics and the strategist's skill, pass {} for both, since the type
// is the fourth argument.
bool SaveBBTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {});                   // ("kTeamBackToBack")
// The default is the same as in SaveTeamInfoReq, not in SaveBBTeamInfoReq, so for the back-to-back
// team the type has to be given.
bool IncTeamEnergyReq(const Value& type = {}); // ("kTeamAttack")

}
