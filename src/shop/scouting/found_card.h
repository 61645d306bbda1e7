// The card of something drawn, and the pictures of it that effects show.
#pragma once

#include <memory>

#include "engine/widgets/widget.h"
#include "shop/scouting/drawn.h"

namespace scouting {

std::shared_ptr<Widget> cardOf(const Drawn& drawn);

// For the effects that show the card of this number, and the name of the player on it. They can read the
// pictures a moment later.
void savePictures(Widget& card, const Drawn& drawn, int number);
// "中瓶运动饮料 3个", for the firecrackers.
void saveBonus(const Value& bonus);

}
