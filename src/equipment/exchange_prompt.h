// Shows what something would be exchanged for, and asks whether the user wants that; of fragments also how
// many.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class ExchangePrompt : public BasicLayer {
public:
    // What he gives is equipment of that kind, or fragments.
    ExchangePrompt(const Value& target, const Value& source, std::function<void(int count)> confirmed);
    void takeOver(const Screen& before) override;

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
