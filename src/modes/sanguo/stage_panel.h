// What the user sees of the stage that he has chosen on the old empire's map: its guardians and their
// strength, the rewards, and which of the buttons he has there.
#pragma once

#include "engine/widgets/widget.h"
#include "foundation/effects/effect.h"
#include "modes/sanguo/stages.h"

namespace sanguo {

class StagePanel {
public:
    explicit StagePanel(const Node& layout);

    void show(const Target& target);
    void refresh() { show(Target(target)); } // its record has changed, or what the user has
    void showReputation() const;
    void showTokens() const;
    void showTickets() const;
    const Target& shown() const { return target; }

    Widget& challengeButton;

private:
    void showCity(const Value& city);
    void showStronghold();
    void showGuardian(int guardian, const Value& city);
    void showReward(int place, const Value& thing) const;
    void showButtons() const;

    const Node& layout;
    Widget& guardians;
    const EffectPtr selection; // of a guardian
    Target target;
};

}
