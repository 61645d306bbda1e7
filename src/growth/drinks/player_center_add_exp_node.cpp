/*
 * Keeps a player's level and experience while he drinks potions, ahead of the server. read() takes
 * both from the role, grow() carries experience over into levels, and show() puts them on the
 * card. tell() reports the potions and writes the server's own figures into the role.
 */
#include "growth/drinks/player_center_add_exp_node.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "players/role_update.h"
#include "protocol/actions/team.h"

namespace {

Value userLevelRow()
{
    return global_data::exp[kept::userLevel()];
}

double needed(double level) // to pass it
{
    return global_data::player_exp[level]["exp"].number();
}

}

PlayerCenterAddExpNode::PlayerCenterAddExpNode(PlayerCenterNodeLayer& ownCard, Drinks& potions)
    : DrinkingPlayer(ownCard, potions, "经验")
    , highest(userLevelRow()["player_level"].number())
{
    if (!isThirsty())
        return;
    // Done here and not in the base constructor, where these overrides couldn't be reached yet.
    read(card.role());
    show();
}

void PlayerCenterAddExpNode::read(const Role& role)
{
    level = role.level();
    experience = role.experience();
    // Sums what all levels up to the highest need, less what he has. At level 3 with 40, where
    // levels 3 and 4 need 100 and 150 and 4 is the highest, that leaves 210.
    headroom = -experience;
    for (double reached = level; reached <= highest; ++reached)
        headroom += needed(reached);
}

void PlayerCenterAddExpNode::show()
{
    card.get<Widget>("AtlasLabel_player_level").setText(text::number(level));
    showBar("9slice-Exp-Advanced-ip.png", experience, needed(level));
}

bool PlayerCenterAddExpNode::accepts(const Drink& potion) const
{
    // headroom dates from the last read(), while unsentWorth() falls back to 0 after a send. This
    // looks at the present figures and so still stops him then. The 1 matches where grow() leaves
    // a player who had too much.
    const bool isFull = level >= highest && needed(highest) <= experience + 1;
    if (level >= Global_Config::player_max_level())
        mylib::showAlert("等级已满");
    else if (potion.held <= 0)
        tips_layer::createFadeTips(potion.shortage);
    else if (unsentWorth() >= headroom || isFull)
        tips_layer::createFadeTips(text::format(userLevelRow()["dec"].text(), {kept::userLevel(), highest}));
    else
        return true;
    return false;
}

// With exactly what a level needs he stays on it. The last potion is drunk whole, and what is too much of it
// is lost.
void PlayerCenterAddExpNode::grow(double gained)
{
    experience += gained;
    // Several levels may pass in one go. With 90 at a level that needs 100, a gain of 30 leads to
    // the next level with 20.
    while (level <= highest && experience > needed(level))
        experience -= needed(level++);
    if (level > highest) {
        level = highest;
        experience = needed(highest) - 1;
    }
}

void PlayerCenterAddExpNode::take(double gained)
{
    const double before = level;
    grow(gained);
    if (level > before)
        cFX::playAlone(card, cFX::playerLevelUP(), {}, effectOrder);
    show();
}

bool PlayerCenterAddExpNode::tell(const Value& amounts)
{
    if (!Actions::IncRoleExpReq(id, amounts))
        return false;
    const Value told = SceneManager::getKeepData("IncRoleExpRes");
    const Value gained{{"role_template_id", told["role_id"]}, {"exp", told["exp"]}, {"level", told["level"]}};
    // The attributes are written if the first write succeeded and the reply brought them.
    if (role_update::write(id, gained, {"exp", "level"}) && told["role_info"])
        role_update::write(id, told["role_info"], role_update::attributes);
    return true;
}
