// How the roster's cards stand in their list. The screens on which players drink show them in the same way.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "growth/player_center_node_layer.h"

namespace growth {

inline constexpr std::size_t abreast = 4;
inline constexpr std::size_t fewRows = 2; // so many fill the list

std::size_t rowsOf(std::size_t cards);

// Puts these cards into rows from the top, and makes the list as long as that needs.
void lineUpCards(ScrollView& grid, const std::vector<PlayerCenterNodeLayer*>& cards);

}
