// What things on sale cost, and whether the user can pay that. The offer says {price, price_type}: the type
// is a currency, or an item that one pays with.
#pragma once

#include "core/value.h"
#include "engine/widgets/text_label.h"

namespace price {

bool isAffordable(const Value& offer);
void show(TextLabel& label, const Value& offer, bool isSoldOut); // red when it can't be bought

}
