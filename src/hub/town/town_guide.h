// The tutorial's steps in the town: which building it points at, what it plays and what the user is told.
#pragma once

#include <string_view>

#include "core/value.h"
#include "hub/town/town_buildings.h"
#include "hub/town/town_map.h"
#include "hub/town/town_menus.h"
#include "tutorial/guide_manager.h"

class TownGuide {
public:
    TownGuide(TownMap& ownMap, TownMenus& ownMenus, const TownControls& ownControls);

    void enter(); // the user comes to the town
    void hear(std::string_view event, const Value& data);
    void helpNewcomer(); // whoever has left the tutorial behind him is shown the stadium for some levels

private:
    struct Step {
        GuideManager::mode section;
        void (*show)(TownGuide& town);
        bool isRunning = false; // the section has begun elsewhere, else it begins here
    };
    static const Step steps[];

    void point(std::string_view control) const;
    void saveAndPoint(std::string_view control) const;
    void unlock(std::string_view control) const;
    void showRightEnd();

    TownMap& map;
    TownMenus& menus;
    const TownControls& controls;
    bool hasHelped = false;
};
