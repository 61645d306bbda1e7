// The rules of the back-to-back ladder.
#pragma once

#include "foundation/screens/basic_layer.h"

class BackToBackRuleLayer : public BasicLayer {
public:
    BackToBackRuleLayer();

private:
    void close();
};
