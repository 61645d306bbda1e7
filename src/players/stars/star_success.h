// The show after a player has gained a star: he, his stars one after the other, and what has grown.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"
#include "foundation/user/role.h"

class StarSuccess : public BasicLayer {
public:
    StarSuccess(const Role& old, const Role& now, std::function<void()> done); // his records; done: a tap

private:
    void showGrowth(const Role& old, const Role& now);
    void showStar(int star);
    void showRow(int row);

    const int stars;
};
