#include "shop/scouting/card_ring.h"

#include <cmath>
#include <cstdlib>

namespace scouting {

namespace {

constexpr int places = 10;
constexpr int apart = 180, around = places * apart; // points along the ring
constexpr int once = 20;                            // that it turns
constexpr int edge = around / 4;                    // where the front row ends and the back row begins
constexpr double smaller = 0.0006;                  // for each point away from the middle

// From the nearest place: to the right up to half the ring, to the left below 0.
int fromMiddle(int point)
{
    const int ahead = ((point % around) + around) % around;
    return ahead > around / 2 ? ahead - around : ahead;
}

}

void CardRing::clear()
{
    area.removeChildren(); // with a card that is still flying
    cards.clear();
    isRing = false;
    turned = 0;
}

void CardRing::show(std::shared_ptr<Widget> card)
{
    clear();
    card->setPosition(middle(*card));
    area.add(card);
    cards.push_back(std::move(card));
}

void CardRing::show(const std::vector<std::shared_ptr<Widget>>& ring)
{
    clear();
    cards = ring;
    isRing = true;
    for (const auto& card : cards)
        area.add(card);
    place();
}

Vec2 CardRing::middle(const Widget& card) const
{
    return {area.size().width / 2, card.size().height / 2};
}

bool CardRing::isCentred() const
{
    return turned % apart == 0;
}

void CardRing::turn(Way way)
{
    turned += way == Way::left ? once : -once;
    place();
}

void CardRing::centreFromRight()
{
    while (!isCentred())
        turn(Way::left);
}

void CardRing::place()
{
    for (std::size_t n = 0; n < cards.size(); ++n) {
        const int way = fromMiddle(int(n + 1) * apart - turned), distance = std::abs(way);
        const int x = distance <= edge ? way : (way > 0 ? around / 2 : -around / 2) - way;
        Widget& card = *cards[n];
        card.setPosition(middle(card) + Vec2{double(x), 0});
        card.setScale(1 - smaller * distance);
        card.setZ(places - distance / (apart / 2)); // nearer ones cover those behind them
    }
}

}
