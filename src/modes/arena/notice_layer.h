// Reminds the user in the town that others challenge his rank, and leads him to the lineup that defends it.
#pragma once

#include "foundation/screens/basic_layer.h"

class NoticeLayer : public BasicLayer {
public:
    NoticeLayer();
};
