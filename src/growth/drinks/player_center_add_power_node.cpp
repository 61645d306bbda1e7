/*
 * Keeps a player's energy while he drinks, ahead of the server, and shows it on an enlarged bar.
 * drink() leads through accepts() to take(), which grows the energy, plays the effect and redraws.
 * tell() reports the drinks and writes the energy from the reply into the role.
 */
#include "growth/drinks/player_center_add_power_node.h"

#include <algorithm>

#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/roster.h"
#include "lineup/looks.h"
#include "players/role_update.h"
#include "protocol/actions/team.h"

namespace {

constexpr Size largeBar{126, 18};
constexpr Vec2 largeBarPlace{75, 23}, largeNumberPlace{93, 47};
constexpr double largeNumber = 1.25;

}

PlayerCenterAddPowerNode::PlayerCenterAddPowerNode(PlayerCenterNodeLayer& ownCard, Drinks& sportsDrinks)
    : DrinkingPlayer(ownCard, sportsDrinks, "体力")
    , full(Global_Config::player_total_tili())
    , barPlace(bar.position())
    , barSize(bar.size())
{
    if (!isThirsty())
        return;
    // The bar's place and size were noted in the initializers, and the label's in the base class;
    // both had to happen before this moves them.
    cover(true);
    read(card.role());
    show();
}

PlayerCenterAddPowerNode::~PlayerCenterAddPowerNode()
{
    // Gives back the bar's size and place and the label's scale. The label's place follows in the
    // base destructor, which runs after this one.
    cover(false);
}

// The card tells his energy already, and goes on telling how much he had. What he drinks shows on a larger
// bar that lies over it.
void PlayerCenterAddPowerNode::cover(bool on)
{
    card.get<Widget>("Panel_Energy").setVisible(on);
    bar.setSize(on ? largeBar : barSize);
    bar.setPosition(on ? largeBarPlace : barPlace);
    label.setScale(on ? largeNumber : 1);
    if (on)
        label.setPosition(largeNumberPlace);
}

void PlayerCenterAddPowerNode::read(const Role& role)
{
    energy = role.energy();
}

void PlayerCenterAddPowerNode::grow(double gained)
{
    // What goes beyond full is lost: 95 and a drink of 30 make 100 if that is full.
    energy = std::min(full, energy + gained);
}

void PlayerCenterAddPowerNode::show()
{
    showBar(lineup::energyLook(energy / full).bar, energy, full);
}

bool PlayerCenterAddPowerNode::accepts(const Drink& drink) const
{
    // Asked before the stock, so a rested player's message wins when the drinks have run out too.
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
    grow(gained);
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
