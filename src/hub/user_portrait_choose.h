// The players of the best rank whom the user has; he shows himself with the one that he chooses. Whoever
// opens the popup has asked for them.
#pragma once

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class UserPortraitChoose : public BasicLayer {
public:
    UserPortraitChoose();

    static Value players(); // a list of their ids
};
