/*
 * Runs the reveal of a draw as a chain in which the end of each step starts the next: show waits a
 * beat, buy plays an effect, layOut builds the hidden cards, then revealNext, flyIn and endFlight
 * go round once for each card until finish gives the buttons back. These steps are entered through
 * goOn, so one that fails leads to finish as well. The index `next` names the card being revealed
 * and moves on only in endFlight. While `busy` is set, button taps and swipes do nothing;
 * afterwards the finger turns the ring.
 */
#include "shop/scouting/draw_results_layer.h"

#include <array>
#include <string>
#include <utility>

#include "core/log.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "shop/scouting/found_card.h"
#include "tutorial/guide_manager.h"

using scouting::Drawn;
using scouting::Shown;

namespace {

constexpr int flightOrder = 20; // of drawing
constexpr double beat = 0.1;    // seconds before something new begins
constexpr int captions = 4;     // kinds of draws that have one

// Seconds in which the buttons appear and aren't heard yet: who has hurried the cards up goes on tapping for
// a moment, and doesn't mean what comes under his finger, least of all another draw.
constexpr double untilHeard = 0.8;

// The results by their places on the ring, as these come to the middle. The third one stands there first.
constexpr std::array<std::size_t, 10> ringOrder{4, 5, 10, 9, 8, 7, 6, 1, 2, 3};

bool isTenDraw(int kind)
{
    // Kinds 2, 4 and 6 bring ten results, kinds 1, 3 and 5 a single one.
    return kind % 2 == 0;
}

bool isPrecious(int id)
{
    // Both bounds are excluded: 420001 and 429999 pass, 420000 and 430000 don't.
    return id > 420000 && id < 430000;
}

}

DrawResultsLayer::DrawResultsLayer(std::function<void()> again, std::function<void()> confirm)
    : BasicLayer("Reward_Centre.json")
    , stand(get<Widget>("Image_bg"))
    , area(get<Widget>("Scroll_Panel"))
    , buttons(get<Widget>("Buttons"))
    , againButton(get<Widget>("Button_again"))
    , confirmButton(get<Widget>("Button_confirm"))
    , ring(area)
{
    // Drops taps while a reveal runs. An empty handler is skipped, too: `again` is empty by
    // default in open, and calling an empty std::function throws.
    const auto whenIdle = [this](std::function<void()> handler) {
        return [this, handler = std::move(handler)] {
            if (!busy && handler)
                handler();
        };
    };
    againButton.onTap(whenIdle(std::move(again)));
    confirmButton.onTap(whenIdle(std::move(confirm)));
    GuideManager::offer("scout_layer.okButton", confirmButton);
    buttons.passOpacity(true);
    listenToFinger();
    everyFrame([this](const Tick&) { goOnTurning(); });
}

void DrawResultsLayer::open(
    int drawKind, std::vector<Drawn> results, std::function<void()> again, std::function<void()> confirm)
{
    const auto close = [confirm = std::move(confirm)] {
        GuideManager::removeGuide(); // it has pointed at the way out
        if (confirm)
            confirm();
        SceneManager::removeCurLayer();
    };
    const auto layer = std::make_shared<DrawResultsLayer>(std::move(again), close);
    SceneManager::addLayer(layer, heights::popup);
    layer->show(drawKind, std::move(results));
}

void DrawResultsLayer::show(int drawKind, std::vector<Drawn> drawn, const Value& bonus)
{
    kind = drawKind;
    results = std::move(drawn);
    setBusy(true);
    turning = false;
    // Has to come before the new chain is started: it cancels the timer of an earlier reveal,
    // whose next step would otherwise run on the new results.
    clear();
    next = 0;
    for (int caption = 1; caption <= captions; ++caption)
        get<Widget>("Template_Label_" + std::to_string(caption)).setVisible(false);
    // The picture has to be on the disk before buy creates the effect for the bonus, a beat later.
    if (bonus)
        scouting::saveBonus(bonus);
    upcoming = after(beat, [this, bonus](const Tick&) { goOn([&] { buy(bonus); }); });
}

// Also in the midst of a reveal: a reply may come late, when another one is being shown.
void DrawResultsLayer::clear()
{
    upcoming.cancel();
    dismissPlayer();
    stand.removeChildren();
    ring.clear();
    found.clear();
}

void DrawResultsLayer::setBusy(bool on)
{
    busy = on;
    if (!busy)
        showPrice();
    for (Widget* const widget : {&againButton, &confirmButton, &get<Widget>("Panel_coins")})
        widget->setVisible(!busy);
}

// Apart from setBusy because finish needs buttons that are visible but deaf: by then `busy` is
// false, and whenIdle would let a tap through.
void DrawResultsLayer::hearButtons(bool on)
{
    againButton.setTouchable(on);
    confirmButton.setTouchable(on);
}

void DrawResultsLayer::showPrice()
{
    // A row with a diamond price above 0 is paid in diamonds, any other in gold. It is read again
    // at the end of each reveal, together with the tickets that are left.
    const Value row = global_data::draw[kind];
    const bool isPaidInDiamonds = row["diamond"].number() > 0;
    get<Widget>("Label_Price").setText(row[isPaidInDiamonds ? "diamond" : "gold"].text());
    get<Image>("Image_coin").setPicture(isPaidInDiamonds ? "Icon-Diamond-ip.png" : "Icon-Gold-ip.png");
    get<Widget>("Text_Tickets").setText(scouting::ticketsText(kind));
}

// --- from the purchase to the cards, which are hidden yet

void DrawResultsLayer::buy(const Value& bonus)
{
    const EffectPtr purchase = cFX::createScoutBuy(kind);
    cFX::addAnimationEndEventHandle(purchase, [this] { goOn([this] { layOut(); }); });
    inMiddle(stand, purchase);
    if (bonus)
        inMiddle(stand, cFX::createScoutBP());
}

void DrawResultsLayer::layOut()
{
    // The last swipe may have left this at right. Then flyIn would turn the ring 20 points to the
    // left, and goOnTurning would take it straight back to the card before.
    way = Way::left;
    inMiddle(stand, cFX::createScoutBg());
    inMiddle(stand, cFX::createScoutBlink());
    if (isTenDraw(kind)) {
        std::vector<std::shared_ptr<Widget>> cards;
        // The order of `found` is also the order on the ring, so that each turn to the left brings
        // the very card that is revealed next: result 4 first, result 3 last.
        for (const std::size_t result : ringOrder)
            addCard(result);
        for (const Found& each : found)
            cards.push_back(each.card);
        ring.show(cards);
    } else {
        addCard(1);
        if (!found.empty())
            ring.show(found.front().card);
    }
    // Kinds 5 and 6 have no caption.
    if (kind <= captions)
        get<Widget>("Template_Label_" + std::to_string(kind)).setVisible(true);
    upcoming = after(beat, [this](const Tick&) { goOn([this] { revealNext(); }); });
}

void DrawResultsLayer::addCard(std::size_t result)
{
    // Results count from 1. Places of ringOrder beyond the end are skipped, so a reply with fewer
    // than ten still works.
    if (result > results.size())
        return;
    const Drawn& drawn = results[result - 1];
    const auto card = scouting::cardOf(drawn);
    // Drawn while the card is still visible, and before the ring places and scales it, as saving
    // changes its position and scale.
    scouting::savePictures(*card, drawn, int(result));
    card->setVisible(false);
    // The number is that of the result, not of the turn: the first card revealed of ten has number
    // 4, and its flight is created with 4, like its picture.
    found.push_back({drawn, card, int(result)});
}

// --- one card after the other

void DrawResultsLayer::revealNext()
{
    // Also reached at once when the draw has brought nothing.
    if (next == found.size())
        return finish();
    if (found[next].drawn.as == Shown::thing)
        flyIn(found[next]);
    else
        announce(found[next]);
}

void DrawResultsLayer::announce(const Found& player)
{
    // found[next] is still this player when the callback comes, as only endFlight moves `next` on.
    const auto show = ShowLayer::open([this] { goOn([this] { flyIn(found[next]); }); });
    announcement = show;
    show->letTouchesHurry();
    // The player is captured by value, so that the function doesn't depend on how long `found`
    // keeps its entries.
    show->play([player](Node& ground) {
        const EffectPtr figure = inMiddle(ground, cFX::createDrawPlayerNew(player.drawn.id));
        inMiddle(ground, cFX::createDrawFontAni(player.number, player.drawn.stars));
        return figure;
    });
}

// The player stands on the scene, and would stay there without this layer.
void DrawResultsLayer::onCleanup()
{
    BasicLayer::onCleanup();
    dismissPlayer();
}

void DrawResultsLayer::dismissPlayer()
{
    if (const auto show = announcement.lock())
        show->removeSelf();
}

void DrawResultsLayer::flyIn(const Found& arriving)
{
    if (ring.turns()) {
        // This first step takes the ring off the centre, where goOnTurning would stand still. The
        // other eight of the nine follow frame by frame.
        ring.turn(Way::left);
        turning = true;
    }
    const EffectPtr flight = cFX::createDrawCardNew(arriving.number, kind);
    cFX::addAnimationEndEventHandle(flight, [this] { goOn([this] { endFlight(); }); });
    // The flight goes to where the card will be, not to where it is: on the ring it still has to
    // come from the right.
    flight->setPosition(ring.middle(*arriving.card));
    // Cards on the ring have an order of 10 at most, so the flight passes above them.
    area.add(flight, flightOrder);
}

void DrawResultsLayer::endFlight()
{
    // The flight may end before the nine steps are done. Without this the next one would start
    // half way, and the ring would stop one card too early.
    ring.centreFromRight();
    const Found& arrived = found[next++];
    arrived.card->setVisible(true);
    if (isPrecious(arrived.drawn.id))
        inMiddle(arrived.card->get<Widget>("Lottery_Pellam_Corvoaway"), cFX::createScoutItemBG(), {}, -1);
    revealNext();
}

// A reveal that breaks off still ends with its buttons.
void DrawResultsLayer::goOn(const std::function<void()>& step)
{
    if (!errors::guard("draw", step))
        finish();
}

void DrawResultsLayer::finish()
{
    // This shows the buttons and lets the finger turn the ring at once; only the buttons stay deaf
    // until the timer below.
    setBusy(false);
    hearButtons(false);
    buttons.setOpacity(0);
    buttons.run(act::fadeIn(untilHeard));
    upcoming = after(untilHeard, [this](const Tick&) {
        hearButtons(true);
        if (GuideManager::isGuide())
            GuideManager::guideMainScene(confirmButton);
    });
}

// --- the finger turns the ring when all cards lie there

void DrawResultsLayer::listenToFinger()
{
    // A ring let go between two cards rolls on to the next one, in the direction of the last
    // swipe.
    const auto letGo = [this](const Touch&) { turning = !ring.isCentred(); };
    area.listen({.began = [this](const Touch& finger) { return touch(finger); },
        .moved = [this](const Touch& finger) { swipe(finger); },
        .ended = letGo,
        .cancelled = letGo});
}

bool DrawResultsLayer::touch(const Touch& finger)
{
    if (busy || !ring.turns())
        return false;
    // Otherwise a ring that is still rolling would go on under the finger.
    turning = false;
    return area.holds(finger.point);
}

void DrawResultsLayer::swipe(const Touch& finger)
{
    // A new draw can begin while the finger is still down.
    if (busy)
        return;
    // Each movement turns the ring by one step, however long it is. One without a horizontal part
    // counts as left.
    way = finger.point.x > finger.previous.x ? Way::right : Way::left;
    ring.turn(way);
}

void DrawResultsLayer::goOnTurning()
{
    // Steps of 20 points always meet the centre exactly, since the cards are 180 apart.
    if (turning && ring.turns() && !ring.isCentred())
        ring.turn(way);
}
