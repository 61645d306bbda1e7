// Something to read over an event's window. A tap anywhere closes it.
#pragma once

#include "foundation/screens/basic_layer.h"

class SheetLayer : public BasicLayer {
public:
    explicit SheetLayer(std::string_view layout);
    SheetLayer(std::string_view layout, std::string_view label, std::string_view text);
};
