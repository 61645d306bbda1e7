// Who a player is, as the screens of single players show it: his name and rank, his stars and tags, his
// picture.
#pragma once

#include "core/value.h"
#include "engine/widgets/image.h"
#include "foundation/user/role.h"

namespace portrait {

void showName(const Node& panel, const Value& card); // "player_name" and "player_rank"; his row in the table
void showStars(const Node& panel, const Role& role); // "player_star1" to "player_star5"
void showTags(const Node& page, const Value& card);  // "TIPS_1" to "TIPS_4"; they explain themselves
void showPicture(Image& picture, const Value& player);

}
