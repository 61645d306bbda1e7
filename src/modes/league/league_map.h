// The map of the league with the logos of its clubs. It shows which clubs the user has met in a chapter, and
// moves to the one that he chooses.
#pragma once

#include <set>

#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "modes/league/stage_map.h"

namespace league {

class LeagueMap {
public:
    explicit LeagueMap(ScrollView& view);

    void show(const Chapter& chapter); // nobody is chosen then
    void choose(const Value& club, bool atOnce);

private:
    Image* logo(int number) const; // none for clubs that aren't in the league
    void paint(int number) const;

    ScrollView& view;
    Widget& map;
    std::set<int> met; // the clubs behind the chapter's open stages
    int chosen = 0;
};

}
