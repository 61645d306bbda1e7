// Six prizes lie open on the table. They are shuffled face down, and the user turns some of them, each for
// more diamonds than the one before.
#pragma once

#include <cstddef>

#include "events/activity/activity_page.h"

class LottoPage : public ActivityPage {
public:
    explicit LottoPage(ActivitieMainLayer& shownIn);

private:
    Widget& card(std::size_t place) const; // counted from 1
    static Value game();                   // a lottery_info
    int turnPrice() const;
    int redealPrice() const;
    int redealsLeft() const;
    void take(const Value& reply); // what a reply says of the game
    void showFigures();
    void showCards();
    void showCard(std::size_t place, const Value& dealt);
    void letTouch(bool on); // not while something moves

    void offerTurn(std::size_t place);
    void turn(std::size_t place);
    void endTurn(std::size_t place, const Value& reply);
    void offerRedeal();
    void redeal();
    void shuffle();
    void openShop();
};
