// Christmas pages that sell nothing: the shirt for the first of the ranking, and what is given for the
// diamonds that were paid for.
#pragma once

#include "events/seasons/christmas_layer.h"

class ShirtPage : public EventPage {
public:
    explicit ShirtPage(ChristmasLayer& shownIn);
};

class CumulativeRechargePage : public EventPage {
public:
    explicit CumulativeRechargePage(ChristmasLayer& shownIn);

private:
    void addTier(int id, const Value& tier);
    void claim(int tier, Widget& button);

    ChristmasLayer& window;
};
