// Shows what something would be exchanged for, and asks whether the user wants that; of fragments also how
// many.
#pragma once

#include <functional>

#include "foundation/basic_layer.h"

class ExchangePrompt : public BasicLayer {
public:
    // The record is that of the piece or the fragments that he gives.
    ExchangePrompt(const Value& target, const Value& record, std::function<void(int count)> confirmed);

private:
    void showTarget();
    void showPiece(bool fromFragments);
    void showFragments();
    void showAttributes();
    void choose(int count);
    void confirm();

    const Value id;
    const bool isPiece;
    const int held;     // fragments that he could give
    const double owned; // fragments of the other kind
    int count = 0;
    const std::function<void(int count)> confirmed;
};
