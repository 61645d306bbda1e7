#include "growth/drinks/player_center_add_power_node.h"

#include <algorithm>

#include "foundation/effects/effects.h"
#include "foundation/roster.h"
#include "foundation/scene_manager.h"
#include "foundation/tips_layer.h"
#include "lineup/looks.h"
#include "players/role_update.h"
#include "protocol/actions/team.h"

PlayerCenterAddPowerNode::PlayerCenterAddPowerNode(PlayerCenterNodeLayer& ownCard, Drinks& sportsDrinks)
    : DrinkingPlayer(ownCard, sportsDrinks, "体力")
    , full(Global_Config::player_total_tili())
    , energy(card.role().energy())
{
    if (isThirsty())
        show();
}

void PlayerCenterAddPowerNode::show()
{
    showBar(lineup::energyLook(energy / full).bar, energy, full);
}

bool PlayerCenterAddPowerNode::accepts(const Drink& drink) const
{
    if (energy >= full)
        tips_layer::createFadeTips("球员体力充沛,不需要继续补充");
    else if (drink.held <= 0)
        tips_layer::createFadeTips(drink.shortage);
    else
        return true;
    return false;
}

void PlayerCenterAddPowerNode::take(double gained)
{
    energy = std::min(full, energy + gained);
    cFX::playAlone(card, cFX::recoverEnergy(), {}, effectOrder);
    show();
}

bool PlayerCenterAddPowerNode::tell(const Value& amounts)
{
    if (!Actions::IncRolePowerReq(id, amounts))
        return false;
    const Value told = SceneManager::getKeepData("IncRolePowerRes");
    role_update::write(id, {{"role_template_id", told["role_id"]}, {"energy", told["energy"]}}, {"energy"});
    return true;
}
