/*
 * Switches between the two pages and keeps the tab and filter that both go by. A tap on the boxes
 * of either page comes back here, changes that state and runs showPage, which ticks the boxes and
 * fills the page to be seen. Server events go to both pages, hidden or not.
 */
#include "equipment/equip_scene.h"

#include "foundation/popups/ui_property.h"
#include "foundation/screens/heights.h"
#include "tutorial/guide_manager.h"

EquipScene::EquipScene()
    : BasicScene("Equipment")
    , bag(make<BagPage>([this](EquipTab tab) { chooseTab(tab); }, [this](int box) { chooseFilter(box); }))
    , patch(make<PatchPage>([this](EquipTab tab) { chooseTab(tab); }, [this](int box) { chooseFilter(box); }))
{
    cUIProperty::createUserPropertyOn(*this);
    for (Node* const page : {static_cast<Node*>(&bag), static_cast<Node*>(&patch)})
        page->setZ(heights::belowCurrencies); // as the window for god equipment, which opens over them
    showPage();
}

void EquipScene::onEnter()
{
    BasicScene::onEnter();
    if (GuideManager::isGuide(GuideManager::mode::strength_begin))
        GuideManager::guideScript();
}

void EquipScene::updateUI(std::string_view event, const Value& data)
{
    patch.updateUI(event, data);
    bag.updateUI(event, data);
}

// Its panels stay open.
bool EquipScene::showAnew()
{
    // Passes for a change of items, at which the bag draws itself again without going back to its
    // first piece.
    updateUI("updateItem", {});
    return true;
}

void EquipScene::chooseTab(EquipTab tab)
{
    curTab = tab;
    showPage();
}

void EquipScene::chooseFilter(int box)
{
    filterIndex = box;
    showPage();
    // Has to follow showPage, because it looks at the new list and at whether its button is
    // visible.
    if (box != onlyFragments)
        bag.guideToStrength();
}

void EquipScene::showPage()
{
    // The filter counts only outside the god and training tabs, but it is kept there, so it
    // applies again when the user comes back.
    const bool isTraining = curTab == EquipTab::train,
               hasPieces = curTab == EquipTab::god || (!isTraining && filterIndex != onlyFragments);
    bag.setVisible(hasPieces);
    patch.setVisible(!hasPieces);
    // Both sets of boxes are ticked, so that they agree when the other page takes over.
    bag.boxes.tick(curTab, filterIndex);
    patch.boxes.tick(curTab, filterIndex);
    if (hasPieces)
        bag.showPieces(curTab, filterIndex);
    else if (isTraining)
        patch.showTrain();
    else
        patch.showPatch();
}
