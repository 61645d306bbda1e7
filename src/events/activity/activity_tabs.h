// The row of tabs above the pages of an event window: pictures, of which the chosen one is framed. The row
// finds them by their numbers, from 1, as tags.
#pragma once

#include <functional>
#include <string_view>

#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"

class ActivityTabs {
public:
    static constexpr std::string_view usualFrame = "9slice-Select-Activity-ip.png";
    explicit ActivityTabs(ScrollView& row, std::string_view frame = usualFrame);

    Image& add(std::string_view icon, std::function<void()> choose); // behind the others
    void frame(const Node& tab);                                     // and shows all of it

private:
    ScrollView& row;
    Widget& highlight;
    int count = 0;
};
