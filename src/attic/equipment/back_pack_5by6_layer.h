// A page of the prototype's bag, with places for thirty pieces.
#pragma once

#include <memory>
#include <vector>

#include "attic/equipment/equip_item.h"
#include "engine/widgets/widget.h"

class BackPack5by6Layer : public Node {
public:
    BackPack5by6Layer();

    void addEquipmentToLayer(const std::vector<std::shared_ptr<EquipItem>>& items); // from the first place on
};
