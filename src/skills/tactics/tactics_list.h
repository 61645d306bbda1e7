// The tactics that a club can own, from which both screens for their training begin.
#pragma once

#include <functional>
#include <vector>

#include "foundation/screens/basic_layer.h"

class TacticsList : public BasicLayer {
public:
    // Tactics that the club doesn't own yet can't be chosen.
    explicit TacticsList(const std::function<void(int tactic)>& choose);

    struct Entry {
        int tactic;
        Widget* button;
    };
    const std::vector<Entry>& entries() const { return all; }

private:
    std::vector<Entry> all;
};
