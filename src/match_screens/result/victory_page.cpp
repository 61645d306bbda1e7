/*
 * Builds the page of a won match, choosing by mode first the layout and then what fills it, so
 * both choices have to agree on the modes.
 */
#include "match_screens/result/victory_page.h"

#include "foundation/settings/sound_manager.h"
#include "match_screens/result/rewards.h"

namespace {

using court::MATCH_MODE;

std::string_view layoutFor(MATCH_MODE mode)
{
    return mode == MATCH_MODE::GOD_EQUIP ? "Game_Result_Succeed_Mystical.json"
        : mode == MATCH_MODE::Challenge  ? "Game_Result_Physical.json"
                                         : "Game_Result_Succeed.json";
}

}

VictoryPage::VictoryPage(const MatchOutcome& played)
    : ResultPage(layoutFor(played.mode), played)
{
    soundManager::playSound_victory();
    celebrate(match.stars());
    if (match.mode == MATCH_MODE::GOD_EQUIP) {
        showSnatched(*this, match.loot);
    } else if (match.mode == MATCH_MODE::Challenge) {
        showRobbed(*this, match);
    } else {
        showSettlement(*this, match);
        // cards has to exist before the frame callback uses it. In the other two modes it stays
        // empty, and isAllSeen doesn't wait for it.
        cards.emplace(*this, match);
        everyFrame([this](const Tick& tick) { cards->update(tick.step); });
    }
}
