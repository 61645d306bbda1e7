// What strengthening would make of a piece of ordinary equipment, and what it costs. It lies hidden over the
// screen that offers it, which decides what its two buttons do.
#pragma once

#include "engine/widgets/widget.h"
#include "foundation/screens/basic_layer.h"

class StrengthPanel : public BasicLayer {
public:
    StrengthPanel();

    // The material (equipment/attributes.h) may be none.
    void showStrength(const Value& piece, const Value& material);
    void showStrengthEffect();

    Widget &strengthBtn, &closeButton;

private:
    void showMaterial(const Value& material);
    void showAttributes(const Value& row, int level, int gain);
};
