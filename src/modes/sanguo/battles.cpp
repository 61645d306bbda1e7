/*
 * Turns taps on the campaign's buttons into offers and requests, and after a success brings the
 * stage's record, the user's counts and the panel up to date. The offers to unlock and to buy
 * tries read the panel's target whenever they are asked, so they follow what is shown. A match and
 * a sweep keep a copy of the target instead and stay with the stage they were begun for. Requests
 * return whether they succeeded, and nothing is written into a record before that.
 */
#include "modes/sanguo/battles.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/data/thing_ids.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "modes/more_tries.h"
#include "modes/sweep_layer.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"

namespace sanguo {

namespace {

constexpr int campaignMatch = int(court::MATCH_MODE::SANGUO);
constexpr int campaignStage = 3; // as sweeps number the campaigns

double nextDifficulty()
{
    return sanguo_stages::nextDifficulty(SceneManager::getKeepData(sanguo_stages::revealed));
}

// A difficulty without a row in the table costs priceBeyondTable.
double unlockingPrice()
{
    return global_data::sanguo_prestige[nextDifficulty()]["Cost"].number(sanguo_stages::priceBeyondTable);
}

}

Battles::Battles(StagePanel& ownPanel)
    : panel(ownPanel)
{
}

void Battles::challenge()
{
    // The first obstacle decides which offer is made. Without a token even a locked city leads to
    // the offer of tokens, not to its unlocking. The match gets a copy of the target, because the
    // lineup is set up in between.
    const Target& target = panel.shown();
    if (cUserData::user().sanguo_token == 0)
        offerTokens();
    else if (target.isLocked())
        offerUnlocking();
    else if (target.triesLeft() <= 0)
        offerTries();
    else
        TeamSettingLayer::open([this, target] { beginMatch(target); });
}

void Battles::beginMatch(const Target& target) const
{
    cUserData::user().action_point = movesForMatch;
    if (!Actions::SanGuoBattleBeginReq(target.id(), target.club()))
        return;
    // hadWon tells whether this guardian has been beaten before: with 2 beaten it is true for
    // guardians 1 and 2 and false for 3.
    SceneManager::tranforScene(scene_mode::battle,
        {{"match", campaignMatch}, {"stage", target.stage}, {"club_id", target.club()},
            {"select_general_index", target.guardian}, {"hadWon", target.beaten() >= target.guardian}});
}

// --- cities that can be seen, but not fought yet

void Battles::offerUnlocking()
{
    // Once the city is unlocked there is nothing to ask, and the question is empty instead of
    // naming the price of a further unlocking.
    const auto question = [this]() -> Value {
        if (!panel.shown().isLocked())
            return {};
        return Global_Config::gameText("SANGUO_UNLOCK", {unlockingPrice(), cUserData::user().reputation});
    };
    price_question::ask(question, [this] { unlock(); });
}

void Battles::unlock() const
{
    const Target& target = panel.shown();
    // Taken before the record changes, because it is worked out from the list of revealed stages.
    // The record must get the difficulty whose price was paid.
    const double difficulty = nextDifficulty();
    if (!game_common::checkReputationSufficence(unlockingPrice()) || !Actions::SanGuoUnlockReq(target.id()))
        return;
    target.record.set("bUnlocked", true);
    target.record.set("stage_difficult", difficulty);
    mylib::showAlert(Global_Config::gameText("UNLOCKED_SUCCESSFULLY"));
    refreshReputation();
}

void Battles::refreshReputation() const
{
    // Asks for this one currency. The panel is redrawn afterwards, so that it shows the number
    // from the reply.
    Actions::currencyReq(Value::list({Actions::CURRENCY_ID::reputation}));
    panel.showReputation();
}

// --- more tries against a guardian

void Battles::offerTries()
{
    modes::offerTries({.question = "PURCHASE_CHALLENGE_TIME",
        .privilege = "sanguo_reset",
        .prices = global_data::diamond_buying_sanguo_buying,
        .bought =
            [this] {
                const Target& shown = panel.shown();
                return sanguo_stages::triesBought(shown.record, shown.guardian);
            },
        .request =
            [this] {
                const Target& shown = panel.shown();
                return Actions::BuyStageBattleCntReq("kSanguo", shown.id(), shown.club());
            },
        .done =
            [this] {
                // This runs only after the request has succeeded; by then the reply is kept under
                // its name and holds the stage's new record.
                renew(panel.shown().record,
                    SceneManager::getKeepData("pve.BuyStageBattleCntRes")["stage_info"]);
                panel.refresh();
            }});
}

// --- sweeping: the rewards without the matches

// As often as his tries, his tokens and the energy of his lineup allow.
int Battles::mostSweeps() const
{
    return SweepLayer::comSweepCount(
        std::min(panel.shown().triesLeft(), int(cUserData::user().sanguo_token)));
}

void Battles::offerSweep()
{
    if (!Global_Config::isModeUnLock(unlock_ids::sweeping))
        return;
    if (cUserData::user().sanguo_token == 0)
        return offerTokens();
    // The limit is handed over as a function, so it is counted from the tries and tokens of the
    // moment in which it is asked for.
    SweepLayer::confirm([this] { return mostSweeps(); }, [this] { sweep(); });
}

// The server decides how many it runs.
void Battles::sweep()
{
    const Target target = panel.shown();
    double& tokens = cUserData::user().sanguo_token;
    cUserData::user().action_point = movesForMatch * target.triesLeft();
    // A stronghold is sent with 0 in place of a club.
    if (!Actions::SweepBattleReq(campaignStage, target.id(), target.city() ? target.club() : Value(0)))
        return;
    const auto results = std::make_shared<SweepLayer>(std::min(target.triesLeft(), int(tokens)));
    SceneManager::addLayer(results);
    // The count is taken from the results and not from the limit above, as fewer may have been
    // run. Record, tickets and tokens below all go by it.
    const int sweeps = results->sweeps();
    // One number holds the tries used against the stage's guardians, each with a weight of his
    // own. With a weight of 100, 3 sweeps add 300.
    target.record.set("stage_action_count",
        target.record["stage_action_count"].integer() + sanguo_stages::tryWeight(target.guardian) * sweeps);
    kept::changeItemCount(thing_ids::sweepTicket, -sweeps);
    // `tokens` refers to the user's own count, so this changes it. It stops at 0: 1 token less 2
    // sweeps leaves 0, not -1.
    tokens = std::max(0.0, tokens - sweeps);
    panel.showReputation();
    panel.refresh();
}

// --- tokens

void Battles::offerTokens() const
{
    const Value prices = global_data::diamond_buying_sanguo_lingpai_buying;
    const int allowed = game_common::allowedToday("sanguo_buying");
    // The end of the price table holds for everybody, the allowance for the user's VIP level. The
    // table is checked first, so that somebody who has bought all there are is told to come back
    // tomorrow, not to raise his level.
    if (cUserData::user().st_buy_cnt >= int(prices.size()))
        return tips_layer::createFadeTips("当天次数已购买完毕,土豪请明天再来吧");
    if (cUserData::user().st_buy_cnt >= allowed)
        return tips_layer::createFadeTips("当天次数购买完毕,请提升VIP等级");
    const auto question = [prices, allowed] {
        // Read inside the question, because takeTokens raises it after each purchase; the next
        // question then names the next price.
        const int bought = cUserData::user().st_buy_cnt;
        return Global_Config::gameText("PURCHASE_SANGUO_TOKEN",
            {prices[bought + 1]["sanguo_lingpai_buying"],
                global_data::initial["sanguo_lingpai_once_buying"]["value"], allowed - bought, allowed});
    };
    price_question::ask(question, [] { Actions::SanGuoBuyTokenReq(); });
}

void Battles::takeTokens(const Value& count) const
{
    // The count is the new total and replaces the old one. The purchase itself is counted here,
    // which offerTokens relies on for its limits and prices.
    cUserData::user().sanguo_token = count.number();
    ++cUserData::user().st_buy_cnt;
    panel.showTokens();
    Actions::currencyReq(Value::list());
}

}
