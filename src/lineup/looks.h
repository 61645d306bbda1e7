// How lineups show players and tactics, on whatever card or button.
#pragma once

#include <memory>
#include <string_view>

#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/widgets/image.h"
#include "foundation/user/role.h"

namespace lineup {

void showPortrait(Image& portrait, Image& frame, const Role& player); // the frame is that of his training
void showTactic(Image& icon, Widget& name, int id);                   // 0: the layout's icon stays

// How tired a player is.
struct EnergyLook {
    std::string_view clip, bar; // of the heart (cFX::createPowerStatusFX), the picture of the bar
};
double energyShare(const Role& player); // of the full energy, up to 1
const EnergyLook& energyLook(double share);

bool isOut(const Role& player); // of the back-to-back ladder: too tired to go on

// To be laid over his card; none when the picture is missing.
std::shared_ptr<Sprite> outMark(double scale);
std::shared_ptr<Sprite> evolvedMark(double scale); // of players who are

}
