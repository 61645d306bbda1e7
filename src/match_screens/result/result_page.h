// What all result pages have in common: how the match ended, the button that leads back, and the one that
// opens the match's statistics.
#pragma once

#include <memory>

#include "foundation/effects/effect.h"
#include "foundation/screens/basic_layer.h"
#include "match_screens/result/match_outcome.h"

class ResultPage : public BasicLayer {
public:
    ResultPage(std::string_view layout, const MatchOutcome& match); // which has to outlive the page

    Widget& buttonOk; // whoever shows the page says where it leads
    EffectPtr stars;  // that a victory has earned

    // What else there is to tell would cover the page, so it waits until the user has seen how the match has
    // ended, or even all that it has brought.
    bool isEndSeen() const;
    virtual bool isAllSeen() const { return isEndSeen(); }

protected:
    void celebrate(int earned);

    const MatchOutcome& match;

private:
    bool isScoreSeen = false;
    std::weak_ptr<Node> statistics; // while they are open
};
