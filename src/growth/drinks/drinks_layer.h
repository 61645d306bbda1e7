// What the two screens on which players drink have in common: three drinks of which one is chosen, and the
// roster's cards, of which the user presses one to give the player a drink, or holds it to give him many.
//
// The screens take the roster's place and borrow its cards. Closing them puts a new roster there.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "growth/drinks/drinking_player.h"
#include "growth/player_center_main_layer.h"

class DrinksLayer : public BasicLayer {
public:
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

protected:
    struct Manner {
        std::string_view layout, closeButton;
        double secondsPerDrink; // while a card is held
        bool waits = false;     // a held card begins to drink when the clock's next second has come
    };
    using Invitation = std::unique_ptr<DrinkingPlayer> (*)(PlayerCenterNodeLayer& card, Drinks& there);
    template <class Player>
    static std::unique_ptr<DrinkingPlayer> invite(PlayerCenterNodeLayer& card, Drinks& there)
    {
        return std::make_unique<Player>(card, there);
    }
    DrinksLayer(const Manner& manner, const Drinks& drinks, Invitation invitation);

    // What the tutorial has to say to it.
    virtual void tabTapped() { }
    virtual void cardReleased() { }
    virtual void holdEnded() { }
    virtual void closing() { }

    Widget& closeButton;
    std::vector<Widget*> tabButtons;           // for all positions, then from centre to point guard
    std::vector<PlayerCenterNodeLayer*> shown; // on the chosen tab
    PlayerCenterNodeLayer* firstCard() const;  // of all

private:
    struct Hold {
        DrinkingPlayer& player;
        TimerHandle ticks = {};
        std::optional<std::int64_t> since = {}; // the clock's second at the first tick
        bool acted = false;                     // he has drunk, or the user has read why not
    };

    void showTab();
    void choose(std::size_t size);
    void showHeld(std::size_t size);
    void countDrinks();

    std::unique_ptr<DrinkingPlayer> seat(PlayerCenterNodeLayer& card);
    void listenTo(DrinkingPlayer& player);
    void press(DrinkingPlayer& player);
    void select(DrinkingPlayer& player);
    void tick();
    void giveDrink();
    void release();
    void endHold();
    void close();

    const Manner manner;
    const Invitation invitation;
    Drinks drinks;
    std::size_t chosen = 0;
    ScrollView& grid;
    const std::shared_ptr<PlayerCenterMainLayer::Cards> cards;
    std::vector<std::unique_ptr<DrinkingPlayer>> players;
    DrinkingPlayer* selected = nullptr; // the server hears of his drinks when another one is
    std::optional<Hold> hold;
    Tabs tabs;
};
