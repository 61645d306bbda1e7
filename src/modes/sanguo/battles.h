// What the buttons beside the old empire's map do for the stage that is shown there: fighting a guardian,
// unlocking a city, sweeping it, buying more tries and more of the campaign's tokens.
#pragma once

#include "modes/sanguo/stage_panel.h"

namespace sanguo {

class Battles {
public:
    explicit Battles(StagePanel& panel);

    void challenge();
    void offerSweep();
    void offerTokens() const;                  // without one, nothing can be fought or swept
    void takeTokens(const Value& count) const; // that have been bought
    void refreshReputation() const;

private:
    void offerUnlocking();
    void unlock() const;
    void offerTries();
    void beginMatch(const Target& target) const;
    int mostSweeps() const;
    void sweep();

    StagePanel& panel;
};

}
