/*
 * Builds the picture of a piece and the tick box in its corner, which starts hidden and is ticked
 * by code, not by touch.
 */
#include "attic/equipment/equip_item.h"

#include <array>

namespace {

constexpr std::array<std::string_view, 3> files{"shoes.png", "headgear.png", "cuff.png"};

}

EquipItem::EquipItem(EquipPicture picture)
    : checkBox(make<CheckBox>())
{
    // The enum begins at 1: headgear is 2 and takes files[1]. The picture comes first because its
    // width places the box.
    setPicture(files.at(std::size_t(picture) - 1));
    checkBox.setPicture("Backpacksell-12.png");
    checkBox.setMark("Backpacksell-11.png");
    checkBox.setAnchor({1, 0});
    checkBox.setPosition(size().width, 0);
    checkBox.setTouchable(false);
    checkBox.setVisible(false);
}

void EquipItem::setCheckBoxVisible(bool on)
{
    checkBox.setVisible(on);
}

void EquipItem::setCheckBoxSelected(bool on)
{
    checkBox.setVisible(true);
    checkBox.setChecked(on);
}
