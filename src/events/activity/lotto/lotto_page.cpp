/*
 * Runs a card game whose state is the lottery_info in the kept LotteryCardInfoRes; prices, counts
 * and cards are read from there anew each time. Turning, redealing and shuffling each send a
 * request, and take() then puts the lottery_info of the reply in place of the old one before
 * showCards() draws it. After turning and shuffling this waits for the end of the effect, with
 * touch switched off meanwhile. If the first request fails or brings no cards, the page stays
 * without handlers and figures.
 */
#include "events/activity/lotto/lotto_page.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "events/activity/activitie_main_layer.h"
#include "events/activity/lotto/lotto_shop_layer.h"
#include "events/claims.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr int open = 0, faceDown = 1; // states of a card; others have been turned
constexpr int highestVip = 12;
constexpr double beforeMoving = 0.1; // seconds

// Beyond the table its last row goes on.
Value rowFor(const Value& table, int number)
{
    // In a table of 6 rows, number 4 gives row 4 and number 9 gives row 6.
    return table[std::min(number, int(table.size()))];
}

Value replyOf(std::string_view message)
{
    return SceneManager::getKeepData("activity." + std::string(message));
}

bool hasCards(const Value& reply)
{
    return !reply["lottery_info"]["lottery_card_vec"].empty();
}

// The effects show prizes as pictures of their own.
void savePrize(const Value& id, const Value& count, std::string_view file)
{
    const auto style = layouts::get("Item_Style.json");
    auto& icon = style->get<Widget>("Icon");
    IconManager::loadItem(icon, id);
    icon.get<Widget>("Label").setText(text::format("x%d", {count}));
    IconManager::savePng(icon, file);
}

// Asks whether the user pays that many diamonds.
void ask(std::string_view layout, std::string_view label, const price_question::Terms& price,
    const price_question::Action& pay)
{
    // Keeps views of the two names, not copies. The literals passed in this file live on; a
    // temporary string might not.
    const auto show = [layout, label](const Value& diamonds, const price_question::Action& yes) {
        const auto popup = std::make_shared<BasicLayer>(layout);
        popup->get<Widget>(label).setText(diamonds.text());
        // Takes the popup by plain reference: a shared pointer held by a handler on its own button
        // would keep it alive for good.
        const auto close = [&shown = *popup] { shown.removeSelf(); };
        popup->get<Widget>("Button_01").onTap(close);
        popup->get<Widget>("Button_02").onTap([close, yes] {
            close();
            yes();
        });
        stage::runningScene()->add(popup, heights::window);
    };
    price_question::askBy(show, price, pay);
}

}

LottoPage::LottoPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_LeTou_Card.json")
{
    get<Widget>("ArtText_Shuffle").setVisible(false);
    if (!Actions::LotteryCardInfoReq() || !hasCards(replyOf("LotteryCardInfoRes")))
        return;
    get<Widget>("Button_01").onTap([this] { offerRedeal(); });
    get<Widget>("Button_01_0").onTap([this] { openShop(); });
    get<Widget>("Button_03").onTap([this] { shuffle(); });
    showFigures();
    showCards();
}

// --- what is known

// As the server has told it last.
Value LottoPage::game()
{
    return replyOf("LotteryCardInfoRes")["lottery_info"];
}

Widget& LottoPage::card(std::size_t place) const
{
    return get<Widget>(text::format("Card_%02d", {double(place)}));
}

int LottoPage::turnPrice() const
{
    // Two cards turned so far means that row 3 has the price of the next one. Users with a VIP
    // level above 0 have a cost column of their own.
    const Value row = rowFor(global_data::lotto_flop, game()["flop_count"].integer() + 1);
    return row[window.vipLevel > 0 ? "flop_cost_v" : "flop_cost_v0"].integer();
}

int LottoPage::redealPrice() const
{
    return rowFor(global_data::lotto_diamond_cost, game()["lottery_refresh"].integer() + 1)["cost"].integer();
}

int LottoPage::redealsLeft() const
{
    const int allowed = global_data::lotto_vip_limit[window.vipLevel]["refresh_limit"].integer();
    // Stops at 0 when more redeals are counted than the VIP level allows: 3 allowed and 4 made
    // gives 0, not -1. offerRedeal() relies on this when it compares with 0.
    return std::max(allowed - game()["lottery_refresh"].integer(), 0);
}

void LottoPage::take(const Value& reply)
{
    // Only lottery_info is replaced, as the same kept reply also holds the shop_item_vec that
    // openShop() and the shop need.
    replyOf("LotteryCardInfoRes").set("lottery_info", reply["lottery_info"]);
    showFigures();
}

void LottoPage::showFigures()
{
    const auto show = [this](std::string_view label, int number) {
        get<Widget>("Panel_Label").get<Widget>(label).setText(std::to_string(number));
    };
    show("Label_02", redealPrice());
    show("Label_04", redealsLeft());
    show("Label_06", game()["lottery_num"].integer());
    show("Label_08", turnPrice());
}

// --- the cards

void LottoPage::showCards()
{
    const Value cards = game()["lottery_card_vec"];
    // Shuffling is offered only while no card is face down or turned. An empty list would pass as
    // well, but callers come here only after hasCards() has held.
    const bool areDealt
        = std::ranges::all_of(cards, [](const Value& dealt) { return dealt["status"].integer() == open; });
    for (std::size_t place = 1; place <= cards.size(); ++place)
        showCard(place, cards.at(place));
    get<Widget>("Button_03").setVisible(areDealt);
}

void LottoPage::showCard(std::size_t place, const Value& dealt)
{
    auto& whole = card(place);
    auto& face = whole.get<Widget>("Card");
    auto& prize = whole.get<Widget>("Equipment1_bg");
    const bool canTurn = dealt["status"].integer() == faceDown;
    // shuffle() hides the cards for its effect, and this brings them back.
    whole.setVisible(true);
    face.setVisible(!canTurn);
    prize.setVisible(!canTurn);
    if (canTurn)
        return whole.onTap([this, place] { offerTurn(place); });
    // Drops the handler from the time it lay face down; otherwise a turned card would still offer
    // to be turned.
    whole.onTap({});
    claims::showReward(prize, dealt["key"]);
    prize.get<Widget>("Account").setText(text::format("x%d", {dealt["value"]}));
    tips_layer::explainWhileHeld(face, dealt["key"]);
}

void LottoPage::letTouch(bool on)
{
    for (std::size_t place = 1; place <= game()["lottery_card_vec"].size(); ++place)
        card(place).setTouchable(on);
    for (const std::string_view button : {"Button_01", "Button_01_0", "Button_03"})
        get<Widget>(button).setTouchable(on);
}

// --- turning one

void LottoPage::offerTurn(std::size_t place)
{
    // Reads the game at each call, so a card that has been turned since the tap gives an empty
    // Value instead of a price.
    const auto price = [this, place]() -> Value {
        const bool isFaceDown = game()["lottery_card_vec"].at(place)["status"].integer() == faceDown;
        return isFaceDown ? Value(turnPrice()) : Value();
    };
    ask("Activitie_LeTou_Card_Tips_02.json", "Label_02", price, [this, place] { turn(place); });
}

void LottoPage::turn(std::size_t place)
{
    // Places are counted from 1 here and from 0 in the request, so the first card is sent as 0.
    if (!Actions::LotteryFlopReq(int(place) - 1))
        return;
    const Value reply = replyOf("LotteryFlopRes"), prize = reply["item_info"];
    if (!hasCards(reply) || !prize)
        return;
    savePrize(prize["item_template_id"], prize["item_count"], "tmp/lottotest.png");
    // From here on only endTurn() allows touch again, so nothing may leave the sequence before it.
    letTouch(false);
    // The reply travels along untaken: take() would show the next price while the card is still
    // turning.
    after(beforeMoving, [this, place, reply] {
        card(place).setSubtreeOpacity(0);
        const auto turning = inMiddle(card(place), cFX::createLottoOpenCardAnimation());
        cFX::addAnimationEndEventHandle(turning, [this, place, reply] { endTurn(place, reply); });
    });
}

void LottoPage::endTurn(std::size_t place, const Value& reply)
{
    card(place).setSubtreeOpacity(255);
    letTouch(true);
    take(reply);
    showCards();
    stage::runningScene()->add(get_gift_layer::create({{"item_info", reply["item_info"]}}), heights::window);
    // take() has run by now, so this is the price by the new flop_count, not the one the user was
    // asked about.
    if (turnPrice() > 0)
        Actions::currencyReq(Value::list());
}

// --- new cards

void LottoPage::offerRedeal()
{
    if (redealsLeft() == 0) {
        // The advice to try a higher VIP level is for users who are not at highestVip yet.
        const std::string_view hint = window.vipLevel == highestVip ? "" : "，可尝试提升VIP等级";
        return mylib::showAlert(text::format("刷新次数不足%s", {hint}));
    }
    // The limit is checked again whenever the price is asked for, and none left gives an empty
    // Value.
    const auto price = [this] { return redealsLeft() > 0 ? Value(redealPrice()) : Value(); };
    ask("Activitie_LeTou_Card_Tips.json", "Label_05", price, [this] { redeal(); });
}

void LottoPage::redeal()
{
    if (!Actions::LotteryRefreshReq() || !hasCards(replyOf("LotteryRefreshRes")))
        return;
    take(replyOf("LotteryRefreshRes"));
    showCards();
    Actions::currencyReq(Value::list());
}

// --- face down

void LottoPage::shuffle()
{
    if (!Actions::LotteryShuffleReq())
        return;
    const Value reply = replyOf("LotteryShuffleRes");
    if (!hasCards(reply))
        return;
    // The pictures are made from the state before the reply, in which the prizes still lie open:
    // the button for shuffling is shown only then.
    const Value dealt = game()["lottery_card_vec"];
    for (std::size_t place = 1; place <= dealt.size(); ++place)
        savePrize(dealt.at(place)["key"], dealt.at(place)["value"],
            text::format("tmp/lottotest%d.png", {double(place)}));
    letTouch(false);
    get<Widget>("Button_03").setVisible(false);
    get<Widget>("ArtText_Shuffle").setVisible(true);
    after(beforeMoving, [this, reply] {
        for (std::size_t place = 1; place <= game()["lottery_card_vec"].size(); ++place)
            card(place).setVisible(false); // the effect has cards of its own
        // The effect goes onto the parent of the cards, since the cards themselves are hidden by
        // now.
        const auto shuffling = inMiddle(*card(1).parent(), cFX::createLottoAnimation());
        cFX::addAnimationEndEventHandle(shuffling, [this, reply] {
            get<Widget>("ArtText_Shuffle").setVisible(false);
            letTouch(true);
            take(reply);
            showCards();
        });
    });
}

// --- what lotto slips buy

void LottoPage::openShop()
{
    // Without offers a tap does nothing. The shop changes the same lottery_info that game() reads,
    // so its callback only has to show the figures again.
    if (!replyOf("LotteryCardInfoRes")["shop_item_vec"].empty())
        window.openPopup([this] { return std::make_shared<LottoShopLayer>([this] { showFigures(); }); });
}
