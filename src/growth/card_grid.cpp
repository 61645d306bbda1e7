/*
 * Places cards from left to right in rows filled from the top, though heights are measured from
 * the bottom.
 */
#include "growth/card_grid.h"

#include <algorithm>

namespace growth {

namespace {

constexpr double gap = 7, left = 15, lowest = -3, lowestOfFew = 20; // points

}

std::size_t rowsOf(std::size_t cards)
{
    return (cards + abreast - 1) / abreast;
}

void lineUpCards(ScrollView& grid, const std::vector<PlayerCenterNodeLayer*>& cards)
{
    const std::size_t rows = std::max(rowsOf(cards.size()), fewRows);
    for (std::size_t n = 0; n < cards.size(); ++n) {
        const Size size = cards[n]->size();
        // Nine cards make 3 rows: the first card has 2 rows below it, the ninth has none.
        const double rowsBelow = double(rows - n / abreast - 1);
        cards[n]->setPosition(double(n % abreast) * (size.width + gap) + left,
            rowsBelow * size.height + (rows > fewRows ? lowest : lowestOfFew));
    }
    const double height = cards.empty() ? 0 : double(rows) * cards.front()->size().height - lowest;
    grid.setInnerSize({grid.size().width, height});
}

}
