// Lists the god equipment that can go into a piece. The user ticks some of it.
#pragma once

#include <functional>

#include "core/value.h"
#include "engine/widgets/text_label.h"
#include "foundation/screens/basic_layer.h"

class MaterialChooser : public BasicLayer {
public:
    // For the piece with this id. The list of what is ticked changes while he chooses. At the end `done` gets
    // it, or nothing when the user leaves things as they were.
    MaterialChooser(const Value& id, const Value& ticked, std::function<void(const Value& ticked)> done);

private:
    void addRow(const Value& material);
    void choose(const Value& material, Widget& mark);
    void toggle(const Value& material, Widget& mark);
    void showTotals();
    void confirm();
    void close(const Value& chosen);

    const Value ticked;
    const std::function<void(const Value&)> done;
    TextLabel& count;
};
