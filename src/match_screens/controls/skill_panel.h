// One of the user's players as the match shows him: his portrait, his skill and how long it rests, and how
// tired he is. Five of them stand below the court, and the substitution screen shows all ten.
#pragma once

#include <memory>

#include "engine/texts/label.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/effects/effect.h"
#include "match/court/match.h"

// The score board, the panels and the buttons around the court: "Battle_JRV.json" or "Battle_SanGuo.json".
std::shared_ptr<Widget> matchLayout(court::MATCH_MODE mode);

class SkillPanel : public Node {
    const std::shared_ptr<Widget> panel;

public:
    // Looks like "char-1" of the match's layout and is as large.
    SkillPanel(const Widget& matchLayout, int position); // 0 to 4: C, PF, SF, SG, PG

    void show(const court::Player& player);       // who sits there now
    void showCooldown(const court::Skill& skill); // his skill rests, or has just become ready

    Widget& glow; // hidden, until his skill can be cast or he can be exchanged

private:
    Widget& power;
    Image& icon;
    Progress& cooldown;
    Effect& light;
    Label& name; // for developers
    const court::Player* shown = nullptr;
};
