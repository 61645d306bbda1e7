// The equipment store. One of two pages is shown: the user's equipment, or his fragments and training items.
#pragma once

#include <string_view>

#include "equipment/bag_page.h"
#include "equipment/patch_page.h"
#include "foundation/screens/basic_scene.h"

class EquipScene : public BasicScene {
public:
    EquipScene();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    void chooseTab(EquipTab tab);
    void chooseFilter(int box);
    void showPage();

    BagPage& bag;
    PatchPage& patch;
    EquipTab curTab = EquipTab::equip;
    int filterIndex = allTypes;
};
