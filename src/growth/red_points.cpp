/*
 * Works out from the user's kept data and the tables whether a roster player can get a skill, a
 * talent level or a star. freeSkills() goes through the user's skills once, and its result is
 * handed to lacksSkill(), so one set serves a whole roster. The other checks need only the role.
 */
#include "growth/red_points.h"

#include "foundation/data/global_data.h"
#include "foundation/global_config.h"
#include "foundation/kept.h"
#include "foundation/mylib.h"

namespace {

constexpr int mostStars = 5;
constexpr int raisingStars = 1131; // in the table `unlock`

Value cardOf(const Value& role)
{
    return global_data::player_data[role["role_template_id"]];
}

// The material for a star is another one for each position.
double materialHeld(const Value& materials, const Value& position)
{
    const auto byPosition = mylib::split(materials.text(), ";");
    const auto place = std::size_t(position.integer());
    // Positions count from 1: with "7;8;9" and position 2 the id is 8. A negative position becomes
    // a huge size_t and fails the upper check.
    if (place < 1 || place > byPosition.size())
        return 0;
    return Global_Config::getTableCell(
        kept::items(), "item_template_id", Value(byPosition[place - 1]).number())["item_count"]
        .number();
}

}

namespace growth {

FreeSkills freeSkills()
{
    FreeSkills positions;
    for (const Value& skill : kept::skills())
        if (skill["role_template_id"].number() == 0)
            positions.insert(global_data::activeSkill_data[skill["skill_template_id"]]["POS"].text());
    return positions;
}

bool lacksSkill(const Value& role, const FreeSkills& free)
{
    const Value card = cardOf(role);
    return role["stars"].number() > 0 && role["baskball_skill_vec"].empty()
        && (free.contains(card["position"].text()) || free.contains(card["position2"].text()));
}

bool canRaiseTalent(const Value& role)
{
    for (const Value& talent : role["passive_skill_vec"]) {
        // A missing row means that this talent is at its top level; the loop still goes on, since
        // one raisable talent is enough.
        const Value next = global_data::passiveSkill_upgrade_data[talent["level"].number() + 1];
        if (next && role["level"].number() >= next["lev_limit"].number()
            && role["stars"].number() >= next["star"].number())
            return true;
    }
    return false;
}

bool canGainStar(const Value& role)
{
    const Value card = cardOf(role), prices = global_data::star_num[card["rank_id"]];
    const int stars = role["stars"].integer();
    if (stars < 1 || stars >= mostStars || !prices)
        return false;
    // The lists hold one entry for each star, counted from 1, so a player with 2 stars reads place
    // 3.
    const auto next = std::size_t(stars) + 1;
    return role["same_role_num"].number() >= prices["favor"].at(next).number()
        && materialHeld(prices["item_id2"].at(next), card["pos_1"]) >= prices["item_num2"].at(next).number()
        && Global_Config::isModeUnLock(raisingStars, false);
}

Value fragmentsNeeded(const Value& role)
{
    const Value card = cardOf(role);
    const int stars = role["stars"].integer();
    // A player without stars isn't signed yet, and his price is on his own card instead of in the
    // table by rank.
    return stars > 0 ? global_data::star_num[card["rank_id"]]["favor"].at(std::size_t(stars) + 1)
                     : card["star_favor"];
}

}
