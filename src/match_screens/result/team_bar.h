// How much of something a team has, as a bar with its number. Layouts define firstBar and secondBar for it.
#pragma once

#include <string_view>

#include "engine/widgets/widget.h"

class TeamBar {
public:
    TeamBar(const Node& page, int team, std::string_view name); // team 0 or 1

    double layoutNumber() const; // before anything has been shown
    void show(double amount, double full, std::string_view text);

private:
    Widget &bar, &number;
    const bool numberFollows; // the end of the bar
};
