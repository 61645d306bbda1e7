// A player's card in the lineup editor: who he is, where he plays, how strong and how tired he is.
#pragma once

#include <memory>
#include <string_view>

#include "core/value.h"
#include "engine/widget.h"
#include "foundation/draggable.h"
#include "foundation/effects/effect.h"

class TeamChangePlayerNode : public Draggable {
public:
    TeamChangePlayerNode(Node& editor, std::string_view teamType);

    void setInfo(const Value& role); // nobody: the card is hidden
    const Value& getInfo() const { return player; }

private:
    void showPositions(const Value& row);
    void showEnergy();
    void showMarks();

    const bool ofLadder;
    const std::shared_ptr<Widget> card;
    const Vec2 firstOfTwo; // where his first position stands when he has another
    Node& marks;           // that only some players have
    EffectPtr energy;
    Value player;
};
