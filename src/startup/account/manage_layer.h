// Whose account is in use, and the way out of it.
#pragma once

#include "foundation/screens/basic_layer.h"

class ManageLayer : public BasicLayer {
public:
    ManageLayer();

private:
    void logOut();
};
