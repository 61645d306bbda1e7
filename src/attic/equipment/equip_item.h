// A piece in the bag of the prototype (equipment_layer.h): a picture with a tick box, which is shown while
// the user sells.
#pragma once

#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/widgets/button.h"

enum class EquipPicture { shoes = 1, headgear, cuff };
// What the piece is worn as, by the numbers that the table `equip` has for it.
enum class EquipKind { huju = 1, wenshen, jiezhi, toudai, yifu, xiezi, all };

class EquipItem : public Sprite {
public:
    explicit EquipItem(EquipPicture picture);

    void setCheckBoxVisible(bool on);
    void setCheckBoxSelected(bool on); // shows the box, too
    bool getCheckBoxSelected() const { return checkBox.checked(); }
    double getPriceForSale() const { return data["equip_price"].number(); }

    const EquipKind kind = EquipKind::huju;
    Value data;            // nothing yet: the prototype has no records
    Vec2 positionInParent; // in the page that shows it

private:
    CheckBox& checkBox;
};
