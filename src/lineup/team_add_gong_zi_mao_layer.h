// The popup in which the user raises his salary cap for diamonds.
#pragma once

#include <functional>

#include "foundation/basic_layer.h"

class TeamAddGongZiMaoLayer : public BasicLayer {
public:
    // `raised` is called after a purchase. Who says what a lineup costs can buy at once all that it lacks.
    explicit TeamAddGongZiMaoLayer(std::function<void()> raised, double needed = 0);

private:
    void takeUser();
    void showOffer();
    void showFillUp(bool on);
    double price(int times) const;
    bool isSoldOut() const;
    void buyOnce();
    void fillUp();
    double lacking() const; // purchases
    int timesToFillUp() const;
    Value fillUpQuestion() const;
    void buy(int times);

    const std::function<void()> raised;
    const double needed;
    const double step; // what one purchase adds
    double cap = 0;
    int made = -1, left = 0; // purchases
};
