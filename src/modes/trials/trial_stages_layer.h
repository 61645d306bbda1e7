// The stages of one line of the weekly trials, from the easiest to the hardest, and the one that is chosen:
// what it costs, whom one meets there, and what it may bring.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/image.h"
#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"

struct TrialLine {
    int type;                     // in the tables
    std::string_view team, title; // its lineup; its picture, or "" for the layout's
};

class TrialStagesLayer : public BasicLayer {
public:
    // The place of the chosen stage, counted from 1, is kept in `chosenPlace`, which outlives the layer.
    TrialStagesLayer(const TrialLine& line, int triesUsed, int& chosenPlace, std::function<void()> closed);

private:
    struct Stage {
        Value id, row;
        Image* ground = nullptr; // of its button
        bool isOpen = false;
    };

    void findStages();
    void addButton(int place);
    void select(int place);
    void showDetails();
    void showTeam() const;
    void challenge();
    void beginMatch() const;

    const TrialLine line;
    const int triesLeft;
    int& chosenPlace;
    ScrollView& list;
    std::vector<Stage> stages;
    Stage chosen;
};
