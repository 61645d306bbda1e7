// Five stars in a row, of which a player has some. Layouts name them in different ways.
#pragma once

#include <array>
#include <string_view>

#include "core/value.h"
#include "engine/stage/node.h"

namespace star_row {

using Names = std::array<std::string_view, 5>;
// The order counts: show() takes the first entry as star 1.
inline constexpr Names usual{
    "Evaluate_Star_01", "Evaluate_Star_02", "Evaluate_Star_03", "Evaluate_Star_04", "Evaluate_Star_05"};
// The endings run 0, 1, 1, 2, 3, so these names can't be built from the star's number.
inline constexpr Names onCards{"Evaluate_Star_01_0", "Evaluate_Star_02_1", "Evaluate_Star_03_1",
    "Evaluate_Star_04_2", "Evaluate_Star_05_3"};
inline constexpr Names icons{"Icon_Evaluate_Star_01", "Icon_Evaluate_Star_02", "Icon_Evaluate_Star_03",
    "Icon_Evaluate_Star_04", "Icon_Evaluate_Star_05"};
// The names of `icons` with "_2" behind each.
inline constexpr Names secondIcons{"Icon_Evaluate_Star_01_2", "Icon_Evaluate_Star_02_2",
    "Icon_Evaluate_Star_03_2", "Icon_Evaluate_Star_04_2", "Icon_Evaluate_Star_05_2"};
inline constexpr Names inLineups{
    "ImageView_star1", "ImageView_star2", "ImageView_star3", "ImageView_star4", "ImageView_star5"};

// A count of 0 or less hides all five stars, and one above 5 shows them all.
void show(const Node& holder, const Value& count, const Names& names = usual);

}
