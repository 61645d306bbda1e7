// The page of a match of the back-to-back ladder: how much strength each player has left for the next one.
#pragma once

#include <vector>

#include "engine/widgets/bars.h"
#include "match_screens/result/result_page.h"

class BackToBackPage : public ResultPage {
public:
    explicit BackToBackPage(const MatchOutcome& match);

private:
    struct Strength {
        LoadingBar& bar;
        double energy, shown = 0;
        void show(double amount);
    };

    Widget& card(int slot) const;
    Strength& reveal(int slot);
    void fill();

    int next = 0;                    // the slot whose player was revealed last
    std::vector<Strength> strengths; // of the players revealed so far
};
