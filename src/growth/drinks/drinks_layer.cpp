/*
 * Runs a screen on which a press on a card gives drinks. Touches on a card open a Hold, whose
 * timer calls tick() and through it giveDrink(), until the finger lifts, leaves the card or
 * scrolls the list. The stock in drinks is shared with all players and is what the user has less
 * what they have drunk unsent. A player's drinks are sent when another one is pressed, and those
 * of all when the screen closes. The cards belong to the roster as well, so the players must be
 * destroyed before the cards are handed on.
 */
#include "growth/drinks/drinks_layer.h"

#include <array>
#include <stdexcept>
#include <string>
#include <utility>

#include "core/clock.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "growth/card_grid.h"

namespace {

// The choices, from the smallest drink.
constexpr std::array<std::string_view, 3> choices{
    "Slice9_Background_Stamina_01", "Slice9_Background_Stamina_02", "Slice9_Background_Stamina_03"};
constexpr std::array<std::string_view, 3> chosenPictures{
    "Progress-Green-Quality-ip.png", "Progress-Blue-Quality-ip.png", "Progress-Purple-Quality-ip.png"};
constexpr std::string_view otherPicture = "Progress-Background-Quality-ip.png";

Drinks counted(Drinks drinks)
{
    // The lists passed in carry an id and a shortage text; worth and stock are looked up here, on
    // the screen's own copy.
    for (Drink& drink : drinks) {
        drink.worth = global_data::item[drink.id]["PARAMETER"].number();
        drink.held = kept::itemCount(drink.id);
    }
    return drinks;
}

std::vector<Widget*> positionTabs(const Node& layout)
{
    std::vector<Widget*> tabs;
    // The order counts: a tab's index here, from 0, is what showTab() hands to isPosRight().
    for (const std::string_view tab : {"All", "Zf", "Dq", "Xq", "Fw", "Kw"})
        tabs.push_back(&layout.get<Widget>("Equipment_Button_" + std::string(tab)));
    return tabs;
}

std::shared_ptr<PlayerCenterMainLayer::Cards> borrowedCards()
{
    auto cards = PlayerCenterMainLayer::scrolltb();
    if (!cards)
        throw std::runtime_error("players drink only where the roster is open");
    return cards;
}

}

DrinksLayer::DrinksLayer(const Manner& ownManner, const Drinks& allDrinks, Invitation ownInvitation)
    : BasicLayer(ownManner.layout)
    , closeButton(get<Widget>(ownManner.closeButton))
    , tabButtons(positionTabs(*this))
    , manner(ownManner)
    , invitation(ownInvitation)
    , drinks(counted(allDrinks))
    , grid(get<ScrollView>("ScrollView"))
    , cards(borrowedCards())
    , tabs(tabButtons, [this](int) { showTab(); })
{
    for (const std::string_view part :
        {"Background_Shadow", "Background-Shadow", "Liquid_Medicine_Achieve_Text"})
        maybe<Widget>(part).setVisible(false);
    closeButton.onTap([this] { close(); });
    int number = 0;
    for (Widget* const tab : tabButtons)
        tab->onTap([this, chosenTab = ++number] {
            tabs.choose(chosenTab);
            tabTapped();
        });
    for (std::size_t size = 0; size < drinks.size(); ++size) {
        get<Widget>(choices[size]).onTap([this, size] { choose(size); });
        showHeld(size);
    }
    choose(0);

    // Those of whom the user has only fragments come along unseen: the roster that they stand in is about to
    // go.
    for (const auto& card : *cards) {
        grid.add(card);
        if (!card->isOwned())
            continue;
        // Seated after the drinks were counted, since each player keeps a reference to them and
        // not a copy.
        players.push_back(seat(*card));
    }
    grid.onScroll([this](ScrollEvent event) {
        if (event == ScrollEvent::moved)
            endHold();
    });
    // Tabs count from 1, so this is the one for all positions. It runs showTab(), which lays the
    // cards out for the first time.
    tabs.choose(1);
}

PlayerCenterNodeLayer* DrinksLayer::firstCard() const
{
    return players.empty() ? nullptr : &players.front()->card;
}

void DrinksLayer::showTab()
{
    shown.clear();
    for (const auto& card : *cards) {
        // Every card's visibility is set anew, so what the tab before had hidden can come back.
        card->setVisible(card->isOwned() && card->isPosRight(tabs.chosen() - 1));
        if (card->visible())
            shown.push_back(card.get());
    }
    growth::lineUpCards(grid, shown);
    grid.jumpTo({.y = 0});
    get<Widget>("Label_total_num").setText(text::number(double(shown.size())));
}

void DrinksLayer::choose(std::size_t size)
{
    // The old choice is dimmed before the new one is lit. The other way round, choosing the same
    // size twice, as the constructor's choose(0) does, would leave it dimmed.
    get<Image>(choices[chosen]).setPicture(otherPicture);
    get<Image>(choices[size]).setPicture(chosenPictures[size]);
    chosen = size;
}

void DrinksLayer::showHeld(std::size_t size)
{
    get<Widget>(choices[size])
        .get<Widget>("Liquid_Medicine_Number_02")
        .setText(text::number(drinks[size].held));
}

void DrinksLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "updateItem")
        countDrinks();
}

// It holds what isn't sent yet.
bool DrinksLayer::showAnew()
{
    for (auto& player : players) {
        const bool isSelected = player.get() == selected;
        auto& card = player->card;
        const DrinkingPlayer::Amounts drunk = player->unsent();
        // Must come before the new player is seated. A plain assignment would build the new one
        // first, on a card still altered by the old one, whose destructor would then clear the new
        // touch handler.
        player = nullptr; // who gives the card back as it was
        card.bind(kept::role(card.tag()), {});
        player = seat(card);
        player->hasDrunk(drunk);
        // The old object is gone, so the pointer has to follow to the new one, or the next
        // select() would send through a dead player.
        if (isSelected)
            selected = player.get();
    }
    countDrinks();
    return true;
}

// The user may have got more, as in the diamond shop, which lies over this screen.
void DrinksLayer::countDrinks()
{
    for (std::size_t size = 0; size < drinks.size(); ++size) {
        drinks[size].held = kept::itemCount(drinks[size].id);
        // With 10 in the user's items and two players who have drunk 2 and 1 unsent, 7 are left to
        // give.
        for (const auto& player : players)
            drinks[size].held -= player->unsent()[size];
        showHeld(size);
    }
}

// --- a card under the finger

std::unique_ptr<DrinkingPlayer> DrinksLayer::seat(PlayerCenterNodeLayer& card)
{
    auto player = invitation(card, drinks);
    if (player->isThirsty())
        listenTo(*player);
    return player;
}

void DrinksLayer::listenTo(DrinkingPlayer& player)
{
    // The handler keeps a reference to the player. That holds because his destructor clears the
    // card's touch handler.
    player.card.onTouch([this, &player](TouchEvent event, const Touch& touch) {
        if (event == TouchEvent::began)
            press(player);
        else if (event == TouchEvent::ended)
            release();
        else if (event == TouchEvent::cancelled || !player.card.holds(touch.point))
            endHold();
    });
}

// Selecting him may take a request, during which the finger may already be lifted: the card hears of that in
// the next frame, before it drinks.
void DrinksLayer::press(DrinkingPlayer& player)
{
    hold.emplace(player, every(manner.secondsPerDrink, [this] { tick(); }));
    select(player);
}

void DrinksLayer::select(DrinkingPlayer& player)
{
    // The new player is stored before the old one's request goes out. Pressing the same player
    // again sends nothing, so his drinks go on adding up.
    DrinkingPlayer* const before = std::exchange(selected, &player);
    if (before && before != &player)
        before->send();
}

void DrinksLayer::tick()
{
    if (!hold->since)
        hold->since = clocks::now();
    // The clock counts whole seconds. If the first tick comes at second 100, drinks start when it
    // reads 101, so the wait is at most about a second, and a shorter touch is left to release().
    if (!manner.waits || clocks::now() > *hold->since)
        giveDrink();
}

void DrinksLayer::giveDrink()
{
    // Set before the drink, so that release() doesn't add another one to a hold that has already
    // given some.
    hold->acted = true;
    if (!hold->player.drink(chosen))
        return endHold();
    // Switched off while drinks flow; endHold() switches it on again.
    grid.setInertia(false);
    showHeld(chosen);
}

// A short tap gives one drink; who has drunk while the card was held gets no more.
void DrinksLayer::release()
{
    if (hold && !hold->acted)
        giveDrink();
    // Does nothing if giveDrink() has just ended the hold on a refusal. cardReleased() follows in
    // either case, even when the hold had ended earlier.
    endHold();
    cardReleased();
}

void DrinksLayer::endHold()
{
    if (!hold)
        return;
    // The timer is stopped before the hold goes, because tick() reads the hold without asking
    // whether there is one.
    hold->ticks.cancel();
    hold.reset();
    grid.setInertia(true);
    holdEnded();
}

void DrinksLayer::close()
{
    endHold();
    closing();
    for (const auto& player : players) // what was refused before goes once more
        player->send();
    // The destructors give the cards back as they were, which has to happen before the new roster
    // takes them over. It also has to wait until everyone has sent his count.
    players.clear();
    SceneManager::openLayer<PlayerCenterMainLayer>(cards);
    removeSelf();
}
