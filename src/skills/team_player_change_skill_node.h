// A general's skill that the user has, as he reads it when he looks for one for a player: how far it is, who
// carries it, and a button that gives it to the player or takes it from him.
#pragma once

#include <string_view>

#include "engine/widgets/widget.h"

class TeamPlayerChangeSkillNode {
public:
    struct Pictures { // whose names differ
        std::string_view portrait, icon;
    };
    TeamPlayerChangeSkillNode(Widget& root, Pictures pictures, const Value& skill);

    void showLevel();   // 0 for a skill that the user hasn't got
    void setPosError(); // the player can't carry it

    const Value skill;
    Widget& root;
    Widget &portraitFrame, &takeAwayButton, &giveButton;
};
