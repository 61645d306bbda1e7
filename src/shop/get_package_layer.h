// The popup in which the user redeems a gift code.
#pragma once

#include "engine/edit_box.h"
#include "foundation/basic_layer.h"

class GetPackageLayer : public BasicLayer {
public:
    GetPackageLayer();

private:
    void close();
    void redeem();

    EditBox& code;
};
