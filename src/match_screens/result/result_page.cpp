/*
 * Fills in the teams, opens the statistics on demand and tells when the end has been seen: once
 * the stars are over, if celebrate() has shown them, otherwise after two seconds, and never while
 * the statistics are open.
 */
#include "match_screens/result/result_page.h"

#include "foundation/effects/effects.h"
#include "match_screens/result/match_statistics.h"

namespace {

constexpr double scoreTime = 2; // seconds: about as long as stars take

}

ResultPage::ResultPage(std::string_view layout, const MatchOutcome& played)
    : BasicLayer(layout)
    , buttonOk(get<Widget>("Button_OK"))
    , match(played)
{
    showTeams(*this, match);
    get<Widget>("Button_Report").onTap([this] {
        // Held weakly, so that it expires when the statistics are closed.
        statistics = make<MatchStatistics>(match).weak_from_this();
    });
    after(scoreTime, [this] { isScoreSeen = true; });
}

bool ResultPage::isEndSeen() const
{
    return (stars ? stars->hasEnded() : isScoreSeen) && statistics.expired();
}

void ResultPage::celebrate(int earned)
{
    auto& panel = get<Widget>("Panel_Victory");
    inMiddle(panel, cFX::createLightCircle());
    stars = inMiddle(panel, cFX::createStarEffect(earned));
}
