/*
 * Turns a player's or tactic's data into pictures, names and energy looks for widgets that the
 * caller supplies. The energy share from energyShare() is what energyLook() expects, while isOut()
 * compares the plain energy with a limit from the game data.
 */
#include "lineup/looks.h"

#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/roster.h"

namespace {

std::shared_ptr<Sprite> mark(std::string_view picture, double scale)
{
    const auto sprite = Sprite::create(picture);
    if (sprite)
        sprite->setScale(scale);
    return sprite;
}

}

namespace lineup {

void showPortrait(Image& portrait, Image& frame, const Role& player)
{
    const int id = player.id();
    IconManager::show(portrait, IconManager::playerPortrait(id));
    // Without a border for him the frame keeps the picture it had.
    if (const auto* const tier = IconManager::getPlayerBorder(id, player))
        frame.setPicture(tier->icon);
}

void showTactic(Image& icon, Widget& name, int id)
{
    if (IconManager::show(icon, IconManager::tactic(id)))
        icon.setVisible(true);
    name.setText(global_data::all_tactics[id]["tac_name"].text());
}

double energyShare(const Role& player)
{
    return player.energy() / Global_Config::player_total_tili();
}

const EnergyLook& energyLook(double share)
{
    // Static, because a reference to one of them is returned and must outlive the call.
    static constexpr EnergyLook fresh{"lv", "9slice-Power-Advanced-ip.png"},
        tired{"huang", "9slice-Power-Half-Advanced-ip.png"},
        exhausted{"hong", "9slice-Power-Low-Advanced-ip.png"};
    // Both limits belong to the lower look: 0.6 is already tired and 0.2 already exhausted.
    return share > 0.6 ? fresh : share > 0.2 ? tired : exhausted;
}

bool isOut(const Role& player)
{
    return player.energy() < global_data::initial["back_hp_death"]["value"].number();
}

std::shared_ptr<Sprite> outMark(double scale)
{
    return mark("Icon-Player-Weed-Out-ip.png", scale);
}

std::shared_ptr<Sprite> evolvedMark(double scale)
{
    const auto badge = mark("Button-GP-Players-Normal-ip.png", scale);
    // Without the badge there is nothing to lay the effect on, and the caller gets null.
    if (badge)
        inMiddle(*badge, cFX::createGPPlayer({}, 2));
    return badge;
}

}
