// How often the user may still challenge somebody today, and how long he has to wait before. Diamonds buy
// more tries or end the wait.
#pragma once

#include <array>

#include "engine/widgets/widget.h"

namespace arena {

class Tries {
public:
    explicit Tries(Widget& place); // where it shows itself
    void take(const Value& arena); // the server's reply with the whole arena

    void setCooldown(double seconds);
    void setTries(int left, int most);
    void pass(double seconds); // of the cooldown

    bool allowChallenge() const; // otherwise it tells why not

private:
    enum class Panel { refresh, reset, purchase };

    const Widget& panel(Panel which) const;
    void show();
    void showOnly(Panel which);

    void act();
    void offerPurchase();
    void purchase();
    void offerReset();

    std::array<Widget*, 3> panels{};
    double cooldown = 0; // seconds
    int left = 0, most = 0;
    int purchasesLeft = 0;
    double resetPrice = 0, purchasePrice = 0; // diamonds
    int stepsSinceAsked = 0;
};

}
