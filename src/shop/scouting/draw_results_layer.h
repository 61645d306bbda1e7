// What a draw has brought: one card, or ten on a ring, revealed one after the other. Whole players are
// announced on the whole screen; a tap hurries them. When the last card lies there the user can draw again.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/popups/show_layer.h"
#include "foundation/screens/basic_layer.h"
#include "shop/scouting/card_ring.h"
#include "shop/scouting/drawn.h"

class DrawResultsLayer : public BasicLayer {
public:
    // Both are buttons that the user finds below the last results.
    DrawResultsLayer(std::function<void()> again, std::function<void()> confirm);

    // As the current layer, over any screen. `confirm` is called before it closes.
    static void open(int drawKind, std::vector<scouting::Drawn> results, std::function<void()> again = {},
        std::function<void()> confirm = {});

    // Kinds 1 to 6, by the table `draw`. The bonus is an entry {item_template_id, item_count}, or nothing.
    void show(int drawKind, std::vector<scouting::Drawn> results, const Value& bonus = {});
    bool isBusy() const { return busy; } // until the last card is revealed
    void onCleanup() override;

private:
    using Way = scouting::CardRing::Way;
    struct Found {
        scouting::Drawn drawn;
        std::shared_ptr<Widget> card;
        int number; // of its pictures
    };

    void clear();
    void setBusy(bool on);
    void hearButtons(bool on);
    void showPrice();
    void buy(const Value& bonus);
    void layOut();
    void addCard(std::size_t result);

    void revealNext();
    void announce(const Found& found);
    void dismissPlayer();
    void flyIn(const Found& found);
    void endFlight();
    void goOn(const std::function<void()>& step);
    void finish();

    void listenToFinger();
    bool touch(const Touch& touch);
    void swipe(const Touch& touch);
    void goOnTurning();

    Widget &stand, &area; // for effects, and for the cards
    Widget &buttons, &againButton, &confirmButton;
    scouting::CardRing ring;

    int kind = 0;
    std::vector<scouting::Drawn> results;
    std::vector<Found> found; // in the order in which they are revealed
    std::size_t next = 0;     // of them
    bool busy = false;
    bool turning = false; // until a card is in the middle
    Way way = Way::left;
    TimerHandle upcoming;
    std::weak_ptr<ShowLayer> announcement; // of a player
};
