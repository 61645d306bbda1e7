// What a user agrees to who makes an account.
#pragma once

#include "foundation/basic_layer.h"

class AgreementLayer : public BasicLayer {
public:
    AgreementLayer();
};
