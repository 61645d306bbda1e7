// The strategist's skills: what they do, and how the user raises them with their fragments. Which of them a
// team takes into its matches is chosen with its lineup. Nothing leads here yet.
#pragma once

#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class MilitaryLayer : public BasicLayer {
public:
    MilitaryLayer();

    void updateUI(std::string_view event, const Value& data) override;
    void takeOver(const Screen& before) override;

private:
    void showList();
    void showMilitary(const Value& skill);
    void showUpgrade(const Value& skill);
    void updatePanel();

    struct Cell {
        Value skill;
        Widget& widget;
    };
    ScrollView& list;
    BasicLayer &skillPanel, &upgradePanel;
    std::vector<Cell> cells;
    Value shown; // the skill that the panels are about
};
