// The generals' skills and the strategist's: who carries them, and what raises them.
#include "server/support.h"

namespace {

// Hands skills to players and takes them back, then raises skills with souls, gold and fragments.
// Results are read in two places: in the reply or the told form that a client sees, and in the
// stored entry that skill() finds. In that entry role_template_id names the player who carries the
// skill, with 0 for nobody.
constexpr int guard = 100005, forward = 100008; // their own generals' skills are 500006 and 500008

struct SkillTest : WorldTest {
    // What comes back is the stored entry and not a copy: the tests call set() on it to change
    // what the server works with.
    Value skill(int id)
    {
        return server::find(user().list("skill", "skill_info_vec"), "skill_template_id", id);
    }
    // Both parameters are plain numbers, so mixing them up compiles: the player comes first.
    static Value to(int player, int skill)
    {
        return {{"skill_template_id", skill}, {"role_template_id", player}};
    }
};

}

TEST_F(SkillTest, APlayerCarriesOneSkill)
{
    const Value told = ask("skill.ActivateSkillReq", to(guard, 500003))["skill_info_vec"];
    // at() counts from 1, so at(size()) is the last entry, where the skill just handed out is
    // expected.
    EXPECT_EQ(told.at(told.size())["skill_template_id"], 500003);
    // Taking up a second skill puts the first one down: the guard's own now belongs to nobody.
    EXPECT_EQ(skill(500006)["role_template_id"], 0);
    EXPECT_EQ(user().told(role(guard))["baskball_skill_vec"].at(1)["skill_template_id"], 500003);

    ask("skill.DeactivateSkillReq", to(guard, 500003));
    EXPECT_TRUE(user().told(role(guard))["baskball_skill_vec"].empty());
}

TEST_F(SkillTest, WhoMayCarryWhat)
{
    user().give(500025, 1); // for power forwards; its general's player is a centre
    EXPECT_EQ(refusal("skill.ActivateSkillReq", to(guard, 500002)), int(Refusal::skillDoesNotFitPosition));
    EXPECT_EQ(refusal("skill.ActivateSkillReq", to(guard, 500012)), int(Refusal::skillNotOwned));
    // The skill is owned by now, so it is the player who is missing.
    EXPECT_EQ(refusal("skill.ActivateSkillReq", to(100060, 500025)), int(Refusal::playerNotSigned));
    // The forward carries this one. Asking in the guard's name is refused and leaves it where it
    // was.
    EXPECT_EQ(refusal("skill.DeactivateSkillReq", to(guard, 500008)), int(Refusal::badRequest));
    EXPECT_EQ(skill(500008)["role_template_id"], forward);
}

TEST_F(SkillTest, SoulsAndGoldRaiseASkill)
{
    // The negative number must have no effect. What is paid follows from the level and what is
    // still missing, here one soul, and not from soul_num in the request.
    const Value request{{"skill_template_id", 500001}, {"soul_num", -5}}; // at level 2, half way to the next
    const int gold = user().count(id::gold), souls = user().count(500001);
    const Value told = ask("skill.UpgradeSkillReq", request)["skill_info"];
    EXPECT_EQ(told["level"], 3);
    EXPECT_EQ(told["exp"], 0);
    EXPECT_EQ(user().count(500001), souls - 1);
    EXPECT_EQ(user().count(id::gold), gold - table("skill_up")[2]["gold"].integer());

    // From here on each obstacle is added to the ones before. As the answer changes each time,
    // gold is checked before souls, and the highest level before both.
    skill(500001).set("soul_num", 0);
    EXPECT_EQ(refusal("skill.UpgradeSkillReq", request), int(Refusal::notEnoughSouls));
    user().pay(id::gold, user().count(id::gold));
    EXPECT_EQ(refusal("skill.UpgradeSkillReq", request), int(Refusal::notEnoughGold));
    skill(500001).set("level", 10);
    EXPECT_EQ(refusal("skill.UpgradeSkillReq", request), int(Refusal::skillLevelIsHighest));
}

TEST_F(SkillTest, FragmentsRaiseTheStrategistsSkills)
{
    const auto raise = [&](int id) {
        return refusal("skill.UpgradeMilitarySkillReq", {{"skill_template_id", id}});
    };
    const int held = user().count(514011);
    EXPECT_EQ(raise(514011), 0);
    EXPECT_EQ(user().count(514011), held - table("skill_up")[3]["Guardian_exp"].integer());
    EXPECT_EQ(raise(514021), int(Refusal::notEnoughStrategistFragments));
    EXPECT_EQ(raise(514101), int(Refusal::strategistSkillIsLocked));
    // A general's skill isn't known to this request, even though he owns it.
    EXPECT_EQ(raise(500001), int(Refusal::noSuchSkill));
}

TEST_F(SkillTest, ANewcomersFragmentsBringHimAStrategist)
{
    account = "newcomer";
    // One level short, so the fragments are merely kept.
    user().info().set("level", 4);
    user().give(514011, 10);
    EXPECT_EQ(user().count(514011), 10) << "the skill is for level 5 and above";
    const int untilNext = table("exp")[4]["exp"].integer();
    // Exactly what level 4 asks for. It is the rise to level 5 that spends the 10 waiting
    // fragments, with no request for it.
    user().give(id::userExperience, untilNext);
    EXPECT_EQ(user().count(514011), 0);
    EXPECT_EQ(user().toldLineup(user().lineup("kTeamAttack"))["coach_skill_info"],
        Value({{"skill_template_id", 514011}, {"level", 1}}));

    user().info().set("level", 10);
    // At level 10 the fragments work as soon as they are given: 35 - 10 - 20 leaves 5, too few for
    // a third level. This strategist goes to the defending lineup.
    user().give(514021, 35); // 10 and 20 for the first two levels
    EXPECT_EQ(user().count(514021), 5);
    EXPECT_EQ(user().toldLineup(user().lineup("kTeamDefend"))["coach_skill_info"],
        Value({{"skill_template_id", 514021}, {"level", 2}}));
}
