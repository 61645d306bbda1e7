// The card of god equipment: what it adds, and what is told of it.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class GodDetailLayer : public BasicLayer {
public:
    // `closed` is called when it goes, in whichever way.
    explicit GodDetailLayer(const Value& equipment, std::function<void()> closed = {});

    void savePicture(); // for the effect that shows the card, as "tmp/compose_widget.png"
    void onCleanup() override;

private:
    const std::function<void()> closed;
};
