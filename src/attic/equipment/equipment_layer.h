// An early design of the equipment bag, with five sample pieces: they are dragged about, ticked for sale and
// chosen for an upgrade, and nothing comes of it. The game never opens it; ./run --open EquipmentLayer does.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "attic/equipment/equip_item.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"

class EquipmentLayer : public BasicLayer {
public:
    EquipmentLayer();
    bool showAnew() override { return true; } // its pieces are samples

    std::shared_ptr<EquipItem> equip_upgrade; // the piece that was touched last in the upgrade mode

private:
    enum class Mode { browse, upgrade, sell };

    void fillBag();
    void showKind(EquipKind kind);
    void enableAndUnableButtons(Mode mode);

    std::shared_ptr<Widget> addPanel(std::string_view layoutFile);
    void open(Widget& panel, Mode mode);
    void close(Widget& panel);
    Vec2 middleOf(const Widget& area) const;

    bool touchBegan(const Touch& touch);
    std::shared_ptr<EquipItem> itemAt(Vec2 finger) const;
    void mark(EquipItem& item);
    void lift(const std::shared_ptr<EquipItem>& item, Vec2 finger);
    void bringBack();
    void putBack();

    std::vector<std::shared_ptr<EquipItem>> tab_all_equips;
    Mode mode = Mode::browse;
    ScrollView &bag, &info;
    std::shared_ptr<Widget> sellPanel, upgradePanel;

    std::shared_ptr<EquipItem> equip_click; // the piece that the finger has lifted
    std::shared_ptr<Node> fromParent;       // where that one belongs
    Vec2 fromPosition;
    bool fliesBack = false;
    TouchListener& listener;
};

class EquipmentScene : public BasicScene {
public:
    EquipmentScene()
        : BasicScene(std::make_shared<EquipmentLayer>(), "EquipmentScene")
    {
    }
};
