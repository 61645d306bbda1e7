/*
 * Builds the cells of a scrolling list and draws in each an icon with its level or count, tick
 * box, glow and frame. CellGrid clones one pattern for every cell and turns touches into cell
 * numbers, while BagCell knows only its own widgets. resetList destroys the former cells, so a
 * reference from at() must not be kept beyond it. Glow and frame are remembered by the cell, so
 * that drawing the same state again leaves the effects running.
 */
#include "equipment/cell_grid.h"

#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "equipment/attributes.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"

namespace {

constexpr int abreast = 4;
constexpr double columnGap = 6, rowGap = 5, belowRows = 4; // points
constexpr double stillFinger = 4;                          // points that it may stray from where it came down
constexpr Vec2 effectShift{-1, -3};                        // from the middle of the cell

// The numbers matter: they are passed on to createEquipAni as the kind of effect, and 0 means that
// there is none.
enum Glow { none, strengthened, strongest };

Glow glowOf(const Value& piece)
{
    // With a highest level of 10, level 0 has no glow, 1 to 9 are strengthened and 10 is
    // strongest.
    const int level = piece["level"].integer();
    if (level <= 0)
        return none;
    return level == equipment::highestLevel(equipment::rowOf(piece)) ? strongest : strengthened;
}

}

BagCell::BagCell(std::shared_ptr<Widget> cell)
    : root(std::move(cell))
    , icon(root->get<Widget>("Equipment_Icon"))
    , level(root->get<Widget>("Account"))
    , count(root->get<Widget>("Account_0"))
    , worn(root->get<Widget>("Using"))
    , tickBox(root->get<Widget>("Image_bg"))
    , tick(root->get<Widget>("Image_bg_selector"))
    , effects(root->get<Node>("Panel_FX"))
{
    clear();
}

void BagCell::clear()
{
    // Goes through the same setters as the drawing does, so that running effects are removed and
    // their state is reset with them.
    IconManager::setVisible(icon, false);
    for (Widget* const part : {&level, &count, &worn})
        part->setVisible(false);
    setMark(Mark::none);
    setGlow(none);
    setChosen(false);
}

void BagCell::showEquipment(const Value& piece)
{
    showIcon(piece["equip_template_id"]);
    const int reached = piece["level"].integer();
    level.setVisible(reached > 0);
    level.setText(text::format("+%d", {reached}));
    worn.setVisible(equipment::isWorn(piece));
    setGlow(glowOf(piece));
}

void BagCell::showItem(const Value& item)
{
    showIcon(item["item_template_id"]);
    count.setVisible(true);
    count.setText(item["item_count"].text());
}

void BagCell::showIcon(const Value& id)
{
    IconManager::setVisible(icon, true);
    IconManager::loadItem(icon, id);
}

void BagCell::setMark(Mark state)
{
    tickBox.setVisible(state != Mark::none);
    tick.setVisible(state == Mark::on);
}

// Effects go on as long as they fit, since a list is drawn anew at every tap.
void BagCell::setGlow(int kind)
{
    // exchange stores the new kind and returns the old one; when they are equal, the effect is
    // left as it is.
    if (kind == std::exchange(glowKind, kind))
        return;
    if (glow)
        glow->removeSelf();
    glow = kind ? inMiddle(effects, cFX::createEquipAni(kind), effectShift) : nullptr;
}

void BagCell::setChosen(bool on)
{
    root->get<Widget>("Icon_Shadow").setVisible(on);
    // The frame is its own state: it exists just while the cell is chosen, so a repeated call adds
    // no second one.
    if (on == bool(frame))
        return;
    if (frame)
        std::exchange(frame, nullptr)->removeSelf();
    else
        frame = inMiddle(effects, cFX::createSelectItem(), effectShift, 1);
}

CellGrid::CellGrid(ScrollView& area, std::function<void(int cell)> onTap)
    : view(area)
    , tapped(std::move(onTap))
    , pattern(layouts::get("backpack5by6.json"))
{
}

void CellGrid::resetList(int count)
{
    const Size cell = pattern->size();
    // Rounds up: 32 cells make 8 rows and 33 make 9. For 0 cells there is still the height of one
    // row.
    const int rows = (count - 1) / abreast + 1;
    cells.clear();
    view.removeChildren();
    view.setInnerSize({view.size().width, rows * (cell.height + rowGap)});
    for (int n = 0; n < count; ++n) {
        const auto& made = cells.emplace_back(std::make_unique<BagCell>(pattern->clone()));
        made->root->setAnchor({0, 0});
        // Counted from the top of the inner area, so its size has to be set before. Cell n = 5 is
        // in column 1 and row 1: one step to the right and two down, since the anchor is at its
        // lower left corner.
        made->root->setPosition(n % abreast * (cell.width + columnGap),
            view.innerSize().height - belowRows - (n / abreast + 1) * (cell.height + rowGap));
        view.add(made->root);
        listenTo(*made->root, n + 1);
    }
}

void CellGrid::listenTo(Widget& cell, int number)
{
    // Each cell has its own `still`, kept between events. Once the finger has strayed by more than
    // 4 points it stays false until the next touch begins, even if the finger comes back.
    cell.onTouch([this, number, still = true](TouchEvent event, const Touch& touch) mutable {
        if (event == TouchEvent::began)
            still = true;
        still = still && vec::distance(touch.start, touch.point) <= stillFinger;
        if (event == TouchEvent::ended && still)
            tapped(number);
    });
}
