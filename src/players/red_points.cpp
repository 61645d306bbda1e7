/*
 * Works out from records and tables what a player could gain now. freeSkills() is apart from
 * lacksSkill(), so that one set can serve many players. canGainStar() adds the user's unlocking to
 * hasNextStar(), and fragmentsNeeded() can give showFragments() its goal.
 */
#include "players/red_points.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "players/stars/star_costs.h"
#include "players/training/talents.h"

namespace players {

FreeSkills freeSkills()
{
    FreeSkills positions;
    // A role id of zero means that nobody carries the skill; the set keeps a position once,
    // however many such skills there are.
    for (const Value& skill : kept::skills())
        if (skill["role_template_id"].number() == 0)
            positions.insert(global_data::activeSkill_data[skill["skill_template_id"]]["POS"].text());
    return positions;
}

bool lacksSkill(const Role& role, const FreeSkills& free)
{
    const Value card = role.card();
    return role.isSigned() && role.skills().empty()
        && (free.contains(card["position"].text()) || free.contains(card["position2"].text()));
}

bool canRaiseTalent(const Role& role)
{
    return Global_Config::isModeUnLock(unlock_ids::talents, false)
        && std::ranges::any_of(
            role.talents(), [&](const Value& talent) { return talents::canRise(talent, role); });
}

bool canGainStar(const Role& role)
{
    return hasNextStar(role) && Global_Config::isModeUnLock(unlock_ids::stars, false);
}

bool hasNextStar(const Role& role)
{
    const int stars = role.stars();
    // A player without a star or with all of them has no next one here. Otherwise the cost is that
    // of the star to come: with 2 stars, that of star 3.
    if (stars < 1 || stars >= mostStars || !global_data::star_num[role.card()["rank_id"]])
        return false;
    const StarCost cost = starCost(role.id(), stars + 1);
    return role.fragments() >= cost.fragments && kept::itemCount(cost.material) >= cost.materials;
}

Value fragmentsNeeded(const Role& role)
{
    const Value card = role.card();
    const int stars = role.stars();
    return stars > 0 ? global_data::star_num[card["rank_id"]]["favor"].at(std::size_t(stars) + 1)
                     : card["star_favor"];
}

void showFragments(Widget& figures, LoadingBar& bar, double held, const Value& needed)
{
    figures.setText(text::number(held) + "/" + (needed.isNone() ? "MAX" : text::number(needed.number())));
    // With 12 held and 80 needed the bar stands at 15 percent; a need of zero leaves it empty.
    if (needed.isNone())
        bar.setPercent(100);
    else
        bar.setPercent(needed.number() > 0 ? held * 100 / needed.number() : 0);
}

}
