// Some wins against other users bring a chest, and so do the rounds of the back-to-back ladder. It drops and
// opens, and then the user chooses one of three gifts, which all hold the same.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class Chests : public BasicLayer {
public:
    // What is chosen shows what was in it. For some seconds the screen below stays bright, and nothing drops.
    explicit Chests(std::function<void()> chosen, double untilDark = 0);
};
