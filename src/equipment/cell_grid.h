// The cells in which equipment, fragments and training items lie, four abreast in a list that scrolls.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/effects/effect.h"

// A place that is empty or holds one thing.
class BagCell {
public:
    explicit BagCell(std::shared_ptr<Widget> cell);

    void clear();
    void showEquipment(const Value& piece); // with its level, and whether somebody wears it
    void showItem(const Value& item);       // with how many there are
    void showIcon(const Value& id);         // of anything, and nothing else
    enum class Mark { none, off, on };      // the tick box of what is to be sold
    void setMark(Mark state);
    void setChosen(bool on);

    const std::shared_ptr<Widget> root;

private:
    void setGlow(int kind); // 0 for none

    Widget &icon, &level, &count, &worn, &tickBox, &tick;
    Node& effects;
    int glowKind = 0;
    EffectPtr glow, frame;
};

class CellGrid {
public:
    // A tap names the cell, counted from 1. A finger that has moved meanwhile was only scrolling.
    CellGrid(ScrollView& area, std::function<void(int cell)> onTap);

    void resetList(int count); // new cells, all empty
    void scrollToTop() { view.jumpTo({.y = 0}); }
    int size() const { return int(cells.size()); }
    BagCell& at(int cell) { return *cells[std::size_t(cell) - 1]; }

private:
    void listenTo(Widget& cell, int number);

    ScrollView& view;
    const std::function<void(int)> tapped;
    const std::shared_ptr<Widget> pattern; // of all cells
    std::vector<std::unique_ptr<BagCell>> cells;
};
