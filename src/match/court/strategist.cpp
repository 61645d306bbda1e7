/*
 * Casting sets the show time, restarts the cooldown and enters the cast in the match report; each
 * turn then takes one off the cooldown, down to 0.
 */
#include "match/court/strategist.h"

#include <algorithm>

#include "match/court/log.h"
#include "match/court/match.h"
#include "match/simulation/match_report.h"

namespace court {

JunshiSkill::JunshiSkill(Match& ownMatch, int skillId, double skillLevel, int team)
    : id(skillId)
    , level(skillLevel)
    , team_id(team)
    , cd(ownMatch.tables().strategistSkills[id]["cooldown"].number())
    , match(ownMatch)
{
    log("junshi skill id: %d", id);
}

void JunshiSkill::useSkill()
{
    constexpr int longestShow = 99;
    mCD = cd;
    inUsing = true;
    // Set before the view is called: a view without a show calls back at once, and its 0 must come
    // last.
    match.junshiSkillShowTime = frames(longestShow) * match.matchTimeScale();
    match.view().showJunshiSkill(id, [this] { match.junshiSkillShowTime = 0; });
    useSkill2();
}

void JunshiSkill::useSkill2()
{
    inUsing = false;
    mCD = cd;
    match_report::useJunshiSkill(team_id, id, level);
}

void JunshiSkill::update_turn()
{
    mCD = std::max(0.0, mCD - 1);
}

}
