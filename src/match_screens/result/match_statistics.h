// Who did what in the match that is just over: teams, starters against each other, and a table of all
// players.
#pragma once

#include <array>
#include <memory>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"
#include "match_screens/result/match_outcome.h"

class MatchStatistics : public BasicLayer {
public:
    explicit MatchStatistics(const MatchOutcome& match); // which has to outlive them

private:
    void showTab(int tab);
    std::shared_ptr<Widget> duels();
    std::shared_ptr<Widget> tables();
    void markPage(int page);

    const MatchOutcome& match;
    Widget& frame;                                // where the tabs' pages stand
    std::array<std::shared_ptr<Widget>, 3> pages; // once they have been looked at
    Tabs tabs;
};
