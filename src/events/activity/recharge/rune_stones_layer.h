// Where the materials of championship rings come from. Lucky rune stones are given for what the user pays in
// all while the event runs, and are claimed here, one after the other. Whoever opens the popup has asked for
// these rewards.
#pragma once

#include "foundation/screens/basic_layer.h"

class RuneStonesLayer : public BasicLayer {
public:
    static constexpr int type = 1; // by which the server knows these rewards for payments

    RuneStonesLayer();

private:
    Value next() const; // the first that he hasn't claimed; nothing after the last
    std::string summary() const;
    void showState();
    void claim();

    const Value round, rewards; // the latter in their order
};
