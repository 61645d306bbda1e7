// Strengthens god equipment: up to five other pieces go into it, and the page shows beforehand what that
// brings.
#pragma once

#include <vector>

#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "equipment/god/god_page.h"

class GodStrengthPage : public GodPage {
public:
    GodStrengthPage(const Value& piece, SceneManager::Answer answer);

    void showPiece(); // as it is now, with no materials
    void renew();     // with those that were chosen and are still there

private:
    struct Slot {
        Widget &icon, &removeButton;
        Value id; // of the piece in it, nothing while it is empty
    };

    void showStrength();
    void chooseMaterials();
    void addPlainMaterials();
    void strengthen();

    void apply(const Value& materials);
    void fill(Slot& slot, const Value& material);
    void clear(Slot& slot);
    void takeOut(Slot& slot);
    void preview();

    std::vector<Slot> slots;
    Value selection = Value::list(); // the materials, in the order in which they were chosen
    LoadingBar &currentBar, &previewBar;
    TextLabel& price;
};
