/*
 * Builds and marks the reward cells for both pages of signing in, and shows tooltips over them.
 * The callers keep plain pointers to the cells, which belong to the rows in the list.
 */
#include "events/check_in/reward_cells.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/heights.h"
#include "foundation/tips/tips_layer.h"

namespace {

constexpr int abreast = 6;

}

namespace rewardCells {

std::vector<Widget*> addTo(ScrollView& list, int count)
{
    std::vector<Widget*> cells;
    std::shared_ptr<Widget> row;
    for (int n = 0; n < count; ++n) {
        // Each sixth cell begins a row: n = 8 goes to Panel_3 of the second row, and 25 cells make
        // five rows, the last with one.
        if (n % abreast == 0) {
            row = layouts::get("Check_In_List_Panel.json");
            list.add(row);
        }
        const auto cell = layouts::get("Check_In_Reward_Unit.json");
        inMiddle(row->get<Widget>("Panel_" + std::to_string(n % abreast + 1)), cell);
        cell->setAnchor({0.5, 0.5});
        cells.push_back(cell.get());
    }
    list.lineUp();
    return cells;
}

void showReward(Widget& cell, const Value& id, double count)
{
    auto& icon = cell.get<Widget>("Image_Icon_Background");
    IconManager::loadItem(icon, id);
    // The icon would otherwise take the tap meant for the cell.
    icon.setTouchable(false);
    showCount(cell, count);
}

// The strip of digits has a multiplication sign in the place of the colon.
void showCount(Widget& cell, double count)
{
    cell.get<Widget>("AtlasLabel_9").setText(":" + text::number(count));
}

void markDone(Widget& cell)
{
    cell.get<Widget>("Panel_24").setVisible(true);
    cell.get<Widget>("Image_11").setVisible(true);
}

// makeTip is called before this returns, so it may refer to the caller's locals. It may also give
// no tip; the sheet then still waits for its tap.
void explain(const std::function<std::shared_ptr<Panel>(const Widget& sheet)>& makeTip)
{
    const auto made = std::make_shared<Widget>();
    Widget& sheet = *made;
    sheet.setSize(stage::visibleSize());
    sheet.setPosition(stage::middle());
    if (const auto tip = inMiddle(sheet, makeTip(sheet)))
        tip->setAnchor({0.5, 0.5});
    sheet.onTap([&sheet] {
        tips_layer::tipsRemove();
        sheet.removeSelf();
    });
    stage::runningScene()->add(made, heights::popup);
}

}
