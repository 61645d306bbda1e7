// The page on which five players train a tactic: the user drags them from the strip of those who are free
// onto the five positions, and back.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "lineup/player_board.h"

class TacticsTrainingPage : public BasicLayer {
public:
    TacticsTrainingPage(); // is hidden at first

    void showTraining(int tactic); // with its trainees, or with empty positions
    void renew();                  // with those whom the user has placed, but hasn't sent to training yet
    void showClock();

private:
    void showRate();
    void showState();
    void start();
    void cancel() const;

    int tactic = 0;
    PlayerBoard board;
};
