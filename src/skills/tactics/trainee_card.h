// A player's card on the page where tactics are trained.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/widget.h"
#include "foundation/draggable.h"

class TraineeCard : public Draggable {
public:
    explicit TraineeCard(Node& page); // shows nobody yet

    void show(const Value& role); // nobody: the card is hidden
    const Value& role() const { return player; }
    void letDrag(bool on) { canBeDragged = on; }
    bool takesTouches() const override { return canBeDragged; }

private:
    const std::shared_ptr<Widget> card;
    Value player;
    bool canBeDragged = true;
};
