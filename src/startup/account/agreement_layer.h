// What a user agrees to who makes an account.
#pragma once

#include "foundation/screens/basic_layer.h"

class AgreementLayer : public BasicLayer {
public:
    AgreementLayer();
};
