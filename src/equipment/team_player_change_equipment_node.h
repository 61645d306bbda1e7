// A piece of equipment that a player could wear: what it adds, who wears it now, and a button that puts it on
// him or takes it off. The screen around it decides what the buttons do.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/widgets/widget.h"

class TeamPlayerChangeEquipmentNode {
public:
    TeamPlayerChangeEquipmentNode(std::shared_ptr<Widget> row, const Value& piece, const Value& player);

    void setData(); // as the piece is kept now

    const std::shared_ptr<Widget> root;
    const Value id, player; // of the piece, and of the one who could wear it
    Widget &icon, &takeOffButton, &putOnButton;

private:
    void findaddValue(const Value& piece);
};
