// The limited draws of star cards. For some days certain stars can be drawn, once a day for free; who draws
// most stands first in a ranking, and the best are sent prizes when the event ends.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "foundation/basic_layer.h"
#include "shop/star_cards/featured_stars.h"

class StarActivityLayer : public BasicLayer {
public:
    StarActivityLayer(); // from the last limitcard.CardInfoRes

private:
    bool isOver() const { return remaining <= 0; }
    void showRanking();
    void showRewards();
    void countDown(); // every second
    void showTimes();

    void draw(int kind, double price);
    void closeResults();

    Value info;          // as the server last told it
    int remaining;       // seconds until the event ends
    int untilFree;       // seconds until the next single draw is free
    std::int64_t second; // of the clock, up to which they are counted
    FeaturedStars stars;
    Widget &single, &ten;                        // buttons
    std::vector<std::shared_ptr<Widget>> places; // of the ranking
};
