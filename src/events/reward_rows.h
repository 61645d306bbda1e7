// What the rows of missions and achievements share: a picture on the left, and two places for rewards.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace reward_rows {

struct Reward {
    Value id, count;
};
std::optional<Reward> thing(const Value& cell); // as tables write it, "406014,2"; none for an empty cell

struct Place {
    std::string_view icon, amount;
};
using Places = std::array<Place, 2>;

std::shared_ptr<Widget> create(std::string_view layout, const Value& picture);
// The first reward takes the first place. All others have only the second, where the last one is seen.
void showRewards(const Widget& row, const Places& places, const std::vector<Reward>& rewards);
void showThing(const Widget& row, const Value& id); // over the picture

// What counts towards a goal, from a condition as tables write it, "2011,5"; none for goals without a number.
std::optional<double> target(const Value& condition);

}
