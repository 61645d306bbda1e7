// The popup in which the user raises his salary cap for diamonds.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class TeamAddGongZiMaoLayer : public BasicLayer {
public:
    // `raised` is called after a purchase. Who says what a lineup costs can buy at once all that it lacks.
    explicit TeamAddGongZiMaoLayer(std::function<void()> raised, double needed = 0);
    void updateUI(std::string_view event, const Value& data) override;

private:
    void showOffer();
    void showFillUp(bool on);
    static int made(); // purchases, today
    static int left();
    static double price(int times);
    static bool isSoldOut();
    void buyOnce();
    void fillUp();
    double lacking() const; // purchases
    int timesToFillUp() const;
    Value fillUpQuestion() const;
    void buy(int times);

    const std::function<void()> raised;
    const double needed;
    const double step; // what one purchase adds
    const double cap;  // when the popup was opened
};
