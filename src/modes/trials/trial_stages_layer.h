// The stages of one line of the weekly trials, from the easiest to the hardest, and the one that is chosen:
// what it costs, whom one meets there, and what it may bring.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

struct TrialLine {
    int type;                     // in the tables
    std::string_view team, title; // its lineup; its picture, or "" for the layout's
};

class TrialStagesLayer : public BasicLayer {
public:
    // `visit` remembers by the line's type which stage was chosen last: its place, counted from 1.
    TrialStagesLayer(const TrialLine& line, const Value& visit, std::function<void()> closed);

    void showStages();
    void close();

private:
    struct Stage {
        Value id, row;
        Image* ground = nullptr; // of its button
        bool isOpen = false;
    };

    int triesLeft() const;
    void showTries();
    void findStages();
    void addButton(int place);
    void select(int place);
    void showDetails();
    void showTeam() const;
    void challenge();
    void beginMatch() const;

    const TrialLine line;
    const std::function<void()> closed;
    int shownTries = -1;
    const Value visit;
    ScrollView& list;
    std::vector<Stage> stages;
    Stage chosen;
};
