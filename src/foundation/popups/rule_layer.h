// A sheet of rules over the screen that asks for it.
#pragma once

#include <string_view>

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class RuleLayer : public BasicLayer {
public:
    RuleLayer(std::string_view title, const Value& rules); // each of the rows "1", "2" ... has a text `rules`
};
