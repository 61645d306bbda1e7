// Where the fragments of a player are won: in elite matches of the league campaign, in shops and events.
#pragma once

#include <set>
#include <string_view>

#include "engine/widgets/scroll_view.h"

namespace players {

// What the campaigns' matches can drop comes in packages; those that hold the player.
std::set<int> dropPackages(const Value& player);
std::set<int> dropPackages(const Value& player, double first, double last); // of those with these ids

// How the list looks in one screen.
struct SourceStyle {
    std::string_view match; // the panel that tells of a match
    std::string_view lock;  // the layout that covers a match that isn't open yet
    std::string_view found; // how the words of a shop begin
    Size room;              // for them
    bool cutsMotto;         // a match's motto is shown without its exclamation mark
};

// Fills the list with clones of its "Row". Three rows always fit; only matches can make more.
void listSources(ScrollView& list, const Value& player, const SourceStyle& style);

}
