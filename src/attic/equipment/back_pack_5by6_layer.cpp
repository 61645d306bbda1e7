/*
 * Builds one page of the bag from a layout and puts pieces into its numbered cells.
 */
#include "attic/equipment/back_pack_5by6_layer.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/popups/offers.h"

BackPack5by6Layer::BackPack5by6Layer()
{
    const auto cells = layouts::get(Global_Config::getFileNameWithSuffix("backpack5by6.json"));
    // With the layout's corner on this node's origin, the centre of a cell is also its place in
    // the page.
    cells->setAnchor({0, 0});
    cells->setPosition(0, 0);
    add(cells);
    setAnchor({0, 0});
    setSize(cells->size());
}

void BackPack5by6Layer::addEquipmentToLayer(const std::vector<std::shared_ptr<EquipItem>>& items)
{
    int cell = 0;
    for (const auto& item : items) {
        // Kept in the piece as well, so that it can be put back after it was dragged.
        item->positionInParent = get<Widget>(text::format("backpackitem_%d", {cell++})).box().centre();
        item->setPosition(item->positionInParent);
        add(item);
    }
}
