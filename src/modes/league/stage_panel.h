// The stage that the user has chosen in the league campaign: against whom it is, what it costs and may bring.
// From here he plays it, sweeps it, and buys more tries.
#pragma once

#include <functional>
#include <optional>

#include "engine/widgets/widget.h"
#include "modes/league/stage_map.h"

namespace league {

class StagePanel {
public:
    // `changed` is called when the stage's record has new numbers, so that it is shown anew.
    StagePanel(const Node& layout, std::function<void()> changed);

    void show(const Stage& stage);
    void showTickets();

    Widget& challengeButton;

private:
    void showOpponent();
    void showTries();
    void showSweep();
    void showRewards();

    double cost() const;    // of a match, in action points
    int mostSweeps() const; // at once
    void challenge();
    void beginMatch();
    void offerTries();
    void offerSweep();
    void sweep();
    void showTeam() const;

    const Node& layout;
    const std::function<void()> changed;
    std::optional<Stage> chosen;
};

}
