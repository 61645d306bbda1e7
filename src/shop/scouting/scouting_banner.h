// What the scouts advertise: pictures that take turns by themselves, and under the user's finger.
#pragma once

#include <array>

#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"

namespace scouting {

class Banner {
public:
    explicit Banner(const Node& screen);
    void advance();

private:
    void letGo();
    void goBack();
    CheckBox& mark() const; // of the page that is shown

    ScrollView& view;
    std::array<CheckBox*, 5> marks;
    int page = 0; // the sixth looks like the first, so that the way round is seamless
    bool isHeld = false;
};

}
