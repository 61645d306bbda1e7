// What the town's buildings and menus lead to, and from which level on.
#pragma once

#include <map>
#include <string_view>

#include "engine/widgets/widget.h"
#include "hub/town/town_map.h"

// The town's buttons and buildings by the names that the tutorial has for them. Its scripts find them as
// "MainScene.scoutButton".
class TownControls {
public:
    void add(std::string_view name, Widget& control);
    Widget& operator[](std::string_view name) const { return *controls.at(name); }

private:
    std::map<std::string_view, Widget*> controls;
};

void openBuildings(const Node& layout, TownMap& map, TownControls& controls);
void showLocks(const Node& layout);       // as the user's level is now
void openBuilding(std::string_view name); // by that name, from anywhere, whatever the user's level
void openMenus(const Node& layout, TownControls& controls);
