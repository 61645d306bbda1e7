/*
 * Compares an offer's price with what the user holds and writes it on a label. A price in items is
 * held against their count, one in a listed currency against the balance, and an unlisted currency
 * passes as affordable.
 */
#include "shop/goods/price.h"

#include <algorithm>
#include <iterator>

#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"

namespace {

namespace id = Actions::CURRENCY_ID;

constexpr int currencies[]{id::gold, id::gem, id::honor, id::backtoback, id::quiz, id::guild};

}

// What is paid for in any other way is left to the server.
bool price::isAffordable(const Value& offer)
{
    const Value type = offer["price_type"];
    const double cost = offer["price"].number();
    if (IconManager::isItem(type))
        return kept::itemCount(type) >= cost;
    const bool isKnown = std::ranges::find(currencies, type.integer()) != std::end(currencies);
    return !isKnown || cUserData::balance(type.integer()) >= cost;
}

void price::show(TextLabel& label, const Value& offer, bool isSoldOut)
{
    constexpr Colour white{255, 255, 255};
    label.setText(isSoldOut ? "售空" : offer["price"].text());
    // White is set as well as red, so that a label drawn again after the balance has grown loses
    // its red.
    label.setColour(isSoldOut || !isAffordable(offer) ? mylib::redColor : white);
}
