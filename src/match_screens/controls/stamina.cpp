/*
 * Sorts a player's stamina into one of three levels and dresses the display to match. Each row of
 * the table holds the pictures and the light's clip together, so that they change at the same
 * limits. Blocks and bar are both looked for, and whichever the layout has is filled.
 */
#include "match_screens/controls/stamina.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"

namespace {

constexpr double lightSize = 0.7;

struct Tiredness {
    double above; // percent of energy
    std::string_view block, bar, clip;
};
constexpr Tiredness levels[]{
    {freshAbove, "JRV-Battle-Tiredness-Block-ip.png", "SanGuo-Battle-Tiredness-Block-ip.png", "lv"},
    {20, "JRV-Battle-Tiredness-Half-Block-ip.png", "SanGuo-Battle-Tiredness-Half-ip.png", "huang"},
    {0, "JRV-Battle-Tiredness-Low-Block-ip.png", "SanGuo-Battle-Tiredness-Low-ip.png", "hong"},
};

const Tiredness& levelOf(double stamina)
{
    // The limits themselves belong to the lower level: 60 takes the second row and 20 the third.
    // The rows must stay sorted from high to low.
    return stamina > levels[0].above ? levels[0] : stamina > levels[1].above ? levels[1] : levels[2];
}

}

EffectPtr staminaLight()
{
    return cFX::createPowerStatusFX(levels[0].clip, lightSize);
}

void showStamina(const Widget& power, Effect& light, const court::Player& player)
{
    const Tiredness& level = levelOf(player.stamina);
    constexpr int blocks = game_config::NUM_STAMINA_SLOT;
    // A block that is begun counts as whole: with a maximum of 100 and five blocks, 41 / 20 = 2.05
    // shows three.
    const double full = std::ceil(player.stamina / (player.max_stamina / blocks));
    for (int n = 1; n <= blocks; ++n)
        if (auto* const block = power.find<Image>(text::format("ui-battle-tiredness-block-1_%02d", {n}))) {
            block->setVisible(n <= full);
            block->setPicture(level.block, From::file);
        }
    if (auto* const bar = power.find<LoadingBar>("SanGuo_Battle_Tiredness_Block")) {
        bar->setPicture(level.bar, From::file);
        bar->setPercent(std::min(100.0, player.stamina));
    }
    // Starting the same clip again on each call would throw the loop back to its beginning.
    if (light.skeleton.clip() != level.clip)
        light.play(level.clip, true);
}
