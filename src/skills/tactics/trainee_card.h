// A player's card on the page where tactics are trained.
#pragma once

#include "lineup/player_board.h"

class TraineeCard : public PlayerCard {
public:
    explicit TraineeCard(Node& page);

private:
    void fill(const Role& role) override;
};
