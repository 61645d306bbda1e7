/*
 * Runs the ladder's screen: a card for each round while a schedule is running, otherwise an empty
 * list and the offer of a new schedule. What it shows comes from ladder::record(), so replies to
 * draws and to bought tries are written there before anything is drawn again. The scroll position
 * in visit and the flag behind isShowNextAnimation are kept outside the scene. The flag lets the
 * current card be turned over after the transition, and going to the rules, the shop or the main
 * menu clears it.
 */
#include "modes/ladder/back_to_back_scene.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "match_screens/result/chests.h"
#include "modes/ladder/back_to_back_rule_layer.h"
#include "modes/ladder/new_game_schedule_layer.h"
#include "modes/more_tries.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double cardGap = 15;
constexpr int cardsAtOnce = 3;     // are seen
constexpr double scrollTime = 0.1; // seconds

}

BackToBackScene::BackToBackScene()
    : BasicScene("BackToBackScene")
    , visit(SceneManager::lastVisit("BackToBackScene"))
    , layer(make<BasicLayer>("Back_To_Back_Mian_Interface_Back.json"))
    , list(layer.get<ScrollView>("ScrollView"))
    , newGameButton(layer.get<Widget>("Button_New_Game"))
{
    cUIProperty::createUserPropertyOn(layer);
    auto& rulesButton = layer.get<Widget>("Button_Rules");
    rulesButton.onTap([this] { showRules(); });
    layer.get<Widget>("Button_Shop").onTap([this] { enterShop(); });
    layer.get<Widget>("Button_Close").onTap([this] { leave(); });
    newGameButton.onTap([this] { newGame(); });
    GuideManager::offer("BackToBackScene.ruleButton", rulesButton);

    const bool isRunning = ladder::isRunning(ladder::record());
    // The wish is only noted here. The question itself is asked in onEnter, when the scene is
    // entered.
    offersAtOnce = !isRunning && ladder::record()["count"].number() > 0;
    showTries();
    if (isRunning)
        showRounds();
    else
        sayWhenEmpty(list, "暂无赛程，请开始新赛程");
}

void BackToBackScene::showTries()
{
    // A missing or negative count is shown as 0.
    const double tries = std::max(0.0, ladder::record()["count"].number());
    layer.get<Widget>("Panel_Game/Rest_Time_Number").setText(text::number(tries));
}

// --- the rounds

void BackToBackScene::showRounds()
{
    for (int round = 1; round <= ladder::rounds; ++round)
        cards[std::size_t(round) - 1] = &list.make<GameRoundLayer>(round);
    list.lineUp(cardGap);
    scrollToCurrent();
}

// The cards are turned over like pages. The last page is full, too. A chest that has just been won at the end
// of a page stays in view until it is drawn, since a new schedule would take it away.
void BackToBackScene::scrollToCurrent()
{
    const Value record = ladder::record();
    // Once all rounds are won, the current round may lie beyond the last one, so it is capped.
    const int current = std::min(ladder::currentRound(record), ladder::rounds);
    // The integer division gives the number of cards on the full pages before the current one:
    // round 8 gives 7 / 3 * 3 = 6, so cards 7 to 9 are seen.
    int passed = (current - 1) / cardsAtOnce * cardsAtOnce;
    // This holds only for the first round of a page. In round 7 passed is 6, and if chest 6 is
    // ready it drops to 5, which shows cards 6 to 8.
    if (passed > 0 && passed == current - 1 && ladder::chest(record, passed) == ladder::Chest::ready)
        --passed;
    // The target is a percentage of the way. Of 15 cards at most 12 can be passed, so 6 give 50
    // and 12 give 100.
    list.scrollTo({.x = 100.0 * passed / (ladder::rounds - cardsAtOnce)}, scrollTime);
}

void BackToBackScene::onEnter()
{
    BasicScene::onEnter();
    if (GuideManager::isGuide(GuideManager::mode::back_rule))
        GuideManager::guideScript();
    // A card that is about to be turned over has to be seen.
    if (visit.has("scrollView_x") && !GameRoundLayer::isShowNextAnimation())
        list.setInnerPosition({visit["scrollView_x"].number(), list.innerPosition().y});
    // The wish is cleared as it is read, so entering the scene again doesn't repeat the question.
    if (std::exchange(offersAtOnce, false))
        offerSchedule();
}

void BackToBackScene::onTransitionFinish()
{
    BasicScene::onTransitionFinish();
    const int current = ladder::currentRound(ladder::record());
    // Past the last round the index would leave the array, and without a running schedule the
    // pointers are null. Both are checked before the card is used.
    if (GameRoundLayer::isShowNextAnimation() && current <= ladder::rounds && cards[std::size_t(current) - 1])
        cards[std::size_t(current) - 1]->doPlayAnimation();
}

void BackToBackScene::onExit()
{
    rememberPlace();
    BasicScene::onExit();
}

void BackToBackScene::rememberPlace() const
{
    // The next visit finds this value in onEnter and puts the list back there.
    visit.set("scrollView_x", list.innerPosition().x);
}

// The cards are made anew, but none is turned over again.
bool BackToBackScene::showAnew()
{
    GameRoundLayer::showNoAnimation();
    rememberPlace();
    return false;
}

// --- draws from the chests

void BackToBackScene::updateUI(std::string_view event, const Value& data)
{
    if (event == "pve.BackToBackInfoRes")
        return showChests();
    if (event != "pve.GetBackToBackRewardRes")
        return;
    // The gifts wait until Chests calls back. The callback has its own copy of data, since it may
    // run after this method has returned.
    stage::runningScene()->make<Chests>([data] { stage::runningScene()->add(get_gift_layer::create(data)); });
    onObtainAward(data);
}

void BackToBackScene::onObtainAward(const Value& reply) const
{
    // Both masks have to be in the record before showChests, because each card works out its
    // chest's state from there.
    for (const char* const mask : {"award_status", "second_award_status"})
        ladder::record().set(mask, reply[mask]);
    showChests();
}

void BackToBackScene::showChests() const
{
    for (GameRoundLayer* const card : cards)
        if (card)
            card->showChest();
}

// --- ways out. Who comes back sees no card turned over again.

void BackToBackScene::showRules()
{
    GameRoundLayer::showNoAnimation();
    make<BackToBackRuleLayer>();
}

void BackToBackScene::enterShop()
{
    GameRoundLayer::showNoAnimation();
    sceneShop::tryEnterShop(Actions::CURRENCY_ID::backtoback, sceneShop::SHOP_TYPE::backtoback);
}

void BackToBackScene::leave()
{
    SceneManager::tranforScene(scene_mode::main);
    GameRoundLayer::showNoAnimation();
}

// --- a new schedule

void BackToBackScene::newGame()
{
    // With a try left he is asked first. Without one there is nothing to confirm, and
    // tryStartNewSchedule goes on to offer tries for sale.
    if (ladder::record()["count"].number() > 0)
        offerSchedule();
    else
        tryStartNewSchedule();
}

void BackToBackScene::offerSchedule()
{
    list.setVisible(false);
    setAvailable(newGameButton, false);
    // The result goes back to NewGameScheduleLayer, which keeps its question open on false. The
    // list is shown again only by endOffer, when he declines.
    const auto start = [this] {
        setAvailable(newGameButton, true);
        return tryStartNewSchedule();
    };
    SceneManager::openLayer<NewGameScheduleLayer>(start, [this] { endOffer(); });
}

void BackToBackScene::endOffer()
{
    list.setVisible(true);
    setAvailable(newGameButton, true);
}

// The answer to the request opens the ladder anew.
bool BackToBackScene::tryStartNewSchedule()
{
    // The count is checked here too, since newGame also comes here without a try. After an offer
    // of tries the result is false: buying one doesn't begin a schedule.
    if (ladder::record()["count"].number() > 0)
        return Actions::StartNewBBFightReq();
    offerTries();
    return false;
}

void BackToBackScene::offerTries()
{
    modes::offerTries({.question = "PURCHASE_CHALLENGE_TIME_ONCE",
        .privilege = "back_reset",
        .prices = global_data::diamond_buying_back_to_back_buying,
        .bought = [] { return ladder::record()["buy_count"].integer(); },
        .request = [] { return Actions::BuyBackToBackCountReq(); },
        .done =
            [this] {
                // Only these two fields are taken from the reply, so the rest of the record stays
                // as it is. showTries reads the count from the record and therefore comes last.
                const Value bought = SceneManager::getKeepData("pve.BuyBackToBackCountRes");
                for (const char* const field : {"count", "buy_count"})
                    ladder::record().set(field, bought[field]);
                showTries();
            }});
}
