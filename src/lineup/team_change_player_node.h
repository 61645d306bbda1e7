// A player's card in the lineup editor: who he is, where he plays, how strong and how tired he is.
#pragma once

#include <string_view>

#include "foundation/effects/effect.h"
#include "lineup/player_board.h"

class TeamChangePlayerNode : public PlayerCard {
public:
    TeamChangePlayerNode(Node& editor, std::string_view teamType);

private:
    void fill(const Role& role) override;
    void showPositions(const Value& row);
    void showEnergy();
    void showMarks();

    const bool ofLadder;
    const Vec2 firstOfTwo; // where his first position stands when he has another
    Node& marks;           // that only some players have
    EffectPtr energy;
};
