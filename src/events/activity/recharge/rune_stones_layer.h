// Where the materials of championship rings come from. Lucky rune stones are given for what the user pays in
// all while the event runs, and are claimed here, one after the other.
#pragma once

#include <functional>

#include "foundation/basic_layer.h"

class RuneStonesLayer : public BasicLayer {
public:
    static constexpr int type = 1; // by which the server knows these rewards for payments

    // The round is one of the records that tell of such rewards.
    RuneStonesLayer(const Value& shownRound, std::function<void()> whenClaimed);

private:
    Value next() const; // the first that he hasn't claimed; nothing after the last
    std::string summary() const;
    void showState();
    void claim();
    void close();

    const Value round, rewards; // the latter in their order
    const std::function<void()> claimed;
    bool hasClaimed = false;
};
