// Asks the user how many of a thing he sells. The bag closes it when they are sold.
#pragma once

#include "foundation/basic_layer.h"

class PropsSaleLayer : public BasicLayer {
public:
    PropsSaleLayer(const Value& item, double owned);

private:
    void choose(double count);
    void sell();

    const Value id;
    const double owned, price; // of one
    double count = 0;
};
