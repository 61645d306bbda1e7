// The popup in which the user redeems a gift code.
#pragma once

#include "engine/widgets/edit_box.h"
#include "foundation/screens/basic_layer.h"

class GetPackageLayer : public BasicLayer {
public:
    GetPackageLayer();

private:
    void close();
    void redeem();

    EditBox& code;
};
