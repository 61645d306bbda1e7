// The limited draws of star cards. For some days certain stars can be drawn, once a day for free; who draws
// most stands first in a ranking, and the best are sent prizes when the event ends.
#pragma once

#include <memory>
#include <vector>

#include "foundation/screens/basic_layer.h"
#include "foundation/user/countdown.h"
#include "shop/star_cards/featured_stars.h"

class StarActivityLayer : public BasicLayer {
public:
    StarActivityLayer(); // from the last limitcard.CardInfoRes

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override; // with the star whom the user looks at, as long as the same ones are there

private:
    void takeInfo();
    bool isOver() const { return remaining.left() == 0; }
    void showRanking();
    void showRewards();
    void showTimes();

    void drawCards(int kind, double price);
    void closeResults();

    Value info;             // as the server last told it
    const Value shownCycle; // of the event, which has stars of its own
    Countdown remaining;    // until the event ends
    Countdown untilFree;    // until the next single draw is free
    double second = 0;      // of the server's time, for which they are shown
    FeaturedStars stars;
    Widget &single, &ten;                        // buttons
    std::vector<std::shared_ptr<Widget>> places; // of the ranking
};
