// Rounds of a larger gift, one on each day on which the user has paid enough.
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/scroll_view.h"

class LuxuryRounds {
public:
    LuxuryRounds(ScrollView& ownList, std::function<void()> onTaken);
    LuxuryRounds(const LuxuryRounds&) = delete;
    LuxuryRounds& operator=(const LuxuryRounds&) = delete;

    bool canTake() const;
    static double price(); // in yuan

private:
    void addRound(int round, Widget& cell) const;
    void take(int round, Widget& cell) const;

    const int current, state; // the rounds before it are done
    const std::function<void()> taken;
};
