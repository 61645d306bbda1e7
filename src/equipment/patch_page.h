// The fragments of equipment, which are composed and exchanged, or the training items; both can be sold.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "equipment/cell_grid.h"
#include "equipment/page_boxes.h"
#include "foundation/screens/basic_layer.h"

class PatchPage : public BasicLayer {
public:
    PatchPage(const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter);

    void showPatch() { showItems(false); }
    void showTrain() { showItems(true); }
    void updateUI(std::string_view event, const Value& data) override;

    PageBoxes boxes;

private:
    Value items() const;
    Value selected() const { return items().at(std::size_t(index())); }
    int index() const { return training ? trainIndex : pieceIndex; }

    void showItems(bool trainingItems);
    void showCells();
    void choose(int cell);
    void showDetail();
    void compose();
    void changePatch();
    void showSellLayer();

    void afterComposing(const Value& reply);
    void afterSale(const Value& reply);

    CellGrid grid;
    const std::shared_ptr<Widget> detail;
    bool training = false;              // shows training items, not fragments
    int pieceIndex = 1, trainIndex = 1; // the chosen cells of both lists, which may be empty
};
