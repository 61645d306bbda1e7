// The tabs and the type filter, which both pages of the equipment screen have. What is ticked on one is
// ticked on the other.
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/button.h"

enum class EquipTab { equip = 1, god, train };
inline constexpr int allTypes = 1, onlyFragments = 8; // in the type filter; 2 to 7 are the types 1 to 6

class PageBoxes {
public:
    PageBoxes(
        Node& page, const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter);

    void tick(EquipTab tab, int filterIndex);
    CheckBox& filterBox(int filterIndex) { return *filters[std::size_t(filterIndex) - 1]; }

private:
    std::vector<CheckBox*> tabs, filters;
    Widget& filterPanel; // only ordinary equipment has types
};
