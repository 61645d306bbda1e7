// Asks the user how many of a thing he sells.
#pragma once

#include "foundation/screens/basic_layer.h"

class PropsSaleLayer : public BasicLayer {
public:
    explicit PropsSaleLayer(const Value& item);
    void takeOver(const Screen& before) override;

private:
    void choose(double count);
    void sell();

    const Value id;
    const double owned, price; // of one
    double count = 0;
};
