// What lotto slips buy.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class LottoShopLayer : public BasicLayer {
public:
    // Writes into what is known of the game what an exchange has changed, and then calls `changed`.
    explicit LottoShopLayer(std::function<void()> whenChanged);

private:
    int timesLeft(const Value& offer) const;
    void showSlips();
    void showLeft(const Widget& cell, const Value& offer);
    void exchange(const Widget& cell, const Value& offer);

    Widget& slips;    // the cells have labels of the same name
    const Value game; // a lottery_info
    const std::function<void()> changed;
};
