/*
 * Brings a user's tactics and strategist skills as far as his level and his fragments allow. Both
 * public functions walk through lists in the user's records and write new levels straight into
 * them, so a later call goes on from there and lowers nothing. Tactics follow from the user's
 * level alone, while skills are paid for step by step before the best one is given to lineups.
 */
#include "server/learning.h"

#include <algorithm>

#include "foundation/device/game_config.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int firstBasic = 300; // tactics from here on are known to computers only
constexpr int clubLevelsPerStep = 4;

int taughtLevel(const User& user, const Value& tactic)
{
    const int above = user.info()["level"].integer() - tactic["unlock"].integer();
    if (above < 0)
        return 0;
    if (user.world.season == game_config::review)
        return 1; // training does the rest
    // A tactic unlocked at level 10 is at 1 for users of levels 10 to 13, at 2 from level 14 and
    // so on, until the rows of tactics_level end.
    return std::min(1 + above / clubLevelsPerStep, int(table("tactics_level").size()));
}

void raise(const User& user, const Value& skill)
{
    const Value levels = table("skill_up"), id = skill["skill_template_id"];
    if (user.info()["level"].number() < table("military")[id]["UNLOCK"].number())
        return;
    // Each step is paid by itself, so one call can raise a skill several times and stops at the
    // first step that the fragments don't cover.
    for (int next = skill["level"].integer() + 1; next <= int(levels.size()); ++next) {
        const int fragments = levels[next]["Guardian_exp"].integer();
        if (user.count(id.integer()) < fragments)
            return;
        user.pay(id.integer(), fragments);
        skill.set("level", next);
    }
}

}

void learnTactics(const User& user)
{
    const Value known = user.list("tactics", "tactics_info_vec");
    for (const auto& [id, row] : table("tactics").fields()) {
        const int level = row["ID"].number() < firstBasic ? taughtLevel(user, row) : 0;
        const Value tactic = find(known, "tactics_id", row["ID"].number());
        if (level > 0 && !tactic)
            known.push({{"tactics_id", row["ID"]}, {"level", level}});
        else if (level > tactic["level"].integer()) {
            tactic.set("level", level);
            tactic.set("tactics_exp", 0);
        }
    }
}

void learnStrategistSkills(const User& user)
{
    const Value skills = user.list("skill", "strategist_skill_vec");
    Value best;
    for (const Value& skill : skills) {
        raise(user, skill);
        if (skill["level"].integer() > best["level"].integer())
            best = skill;
    }
    if (!best)
        return;
    for (const Value& lineup : user.list("team", "team_info_vec")) {
        const double leading = lineup["coach_skill_info"]["skill_template_id"].number();
        // A lineup without a known skill counts as level 0 here. One whose skill is as good as the
        // best keeps it.
        if (find(skills, "skill_template_id", leading)["level"].integer() < best["level"].integer())
            lineup.set("coach_skill_info", {{"skill_template_id", best["skill_template_id"]}});
    }
}

}
