// The strategist in the corner below the court: his skill helps the user's whole team for some turns.
#pragma once

#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "match/court/match.h"

class StrategistPanel {
public:
    StrategistPanel(const Widget& matchLayout, court::Match& match);
    void update(); // every frame

private:
    void showSkill();
    void cast();

    Widget& panel;
    Button& button;
    court::Match& match;
    Progress* rest = nullptr; // of the skill; none while there is no skill
};
