// Shows what a closed box holds, until the user touches the screen.
#pragma once

#include "core/value.h"
#include "engine/widgets/widget.h"

class GiftPreview : public Widget {
public:
    // As tables write them: "1,406014" and "20000,3".
    static void tipsShow(const Value& ids, const Value& counts);
    explicit GiftPreview(const Value& gifts); // a list of {id, num}
};
