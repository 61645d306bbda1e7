// What the catalogue lists: all players, generals' skills and pieces of equipment that there are in the game,
// whether the user has them or not.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace catalogue {

enum class Page { players, generals, equipment, godEquipment };

struct Filter {
    std::string_view name;
    std::string_view code; // of a position or a type of equipment; "" lets everything pass
};
std::span<const Filter> filters(Page page);

std::vector<Value> entries(Page page, const Filter& filter); // ids, the best ones first

}
