/*
 * A box drops into the middle, and the gifts appear when its animation ends; a tap on whichever of
 * them runs the same callback and closes the layer.
 */
#include "match_screens/result/chests.h"

#include <string>

#include "foundation/effects/effects.h"

namespace {

constexpr int chests = 3;
constexpr double darkens = 0.3; // seconds

}

Chests::Chests(std::function<void()> chosen, double untilDark)
    : BasicLayer("Gift.json")
{
    auto& gifts = get<Widget>("Panel_Gifts");
    gifts.setVisible(false);
    auto& ground = get<Widget>("Background_Shadow");
    ground.setOpacity(0);
    ground.run(act::sequence({act::delay(untilDark), act::fadeIn(darkens)}));
    for (int n = 1; n <= chests; ++n)
        get<Widget>("Button_Gift_" + std::to_string(n)).onTap([this, chosen] {
            chosen();
            // Comes last, since removing the layer may take this very callback and its captures
            // with it.
            removeSelf();
        });
    const auto drop = [this, &gifts] {
        const EffectPtr dropping = inMiddle(*this, cFX::createBattleBox());
        cFX::addAnimationEndEventHandle(dropping, [&gifts] { gifts.setVisible(true); });
    };
    untilDark > 0 ? void(after(untilDark, drop)) : drop();
}
