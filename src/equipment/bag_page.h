// The user's equipment: a grid of his pieces and beside it the chosen one, which can be strengthened,
// exchanged and sold; and the bag that holds them, which can be enlarged.
#pragma once

#include <functional>
#include <vector>

#include "equipment/cell_grid.h"
#include "equipment/info_panel.h"
#include "equipment/page_boxes.h"
#include "equipment/strength_panel.h"
#include "foundation/screens/basic_layer.h"

class BagPage : public BasicLayer {
public:
    BagPage(const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter);

    void showPieces(EquipTab tab, int filterIndex); // from the first on
    void guideToStrength();                         // where the tutorial goes on after a type was chosen
    void updateUI(std::string_view event, const Value& data) override;

    PageBoxes boxes;

private:
    enum class ShowMode { show, sell };

    std::vector<Value> pieces() const;
    void fitGrid();
    bool isListed(const Value& piece) const;
    Value selected() const { return listed.at(std::size_t(selectedIndex)); }
    int placeAfter(const Value& listedBefore) const;

    void showList();
    void showInfo(int cell);
    void showAgain();
    void showButtons();
    void showBag();
    void choose(int cell);

    void openStrength();
    void showStrength();
    void strengthen();
    void openGodEquipment(int page);
    void changeEquip();

    void setMode(ShowMode mode);
    bool isMarked(const Value& piece) const;
    void startSelling();
    void markGrades(int lowest, int highest);
    void sellMarked();
    void showTotals();
    void offerPlaces();
    void afterPayment();

    InfoPanel info;
    const std::shared_ptr<Widget> salePanel;
    CellGrid grid;
    StrengthPanel& strengthPanel;

    EquipTab curTab = EquipTab::equip;
    ShowMode showMode = ShowMode::show;
    int filterIndex = allTypes;
    Value listed = Value::list(); // the pieces that the grid shows, a cell for each
    int selectedIndex = 0;        // 0 for none
    std::vector<Value> marked;    // the ids of those that are to be sold
};
