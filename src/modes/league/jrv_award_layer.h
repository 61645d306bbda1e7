// The three chests of a chapter of the league campaign, which open with the stars that the user has won in
// it.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "modes/league/stage_map.h"

class JRVAwardLayer : public BasicLayer {
public:
    explicit JRVAwardLayer(const Value& chapter); // {mode, stage: its number}

    void updateUI(std::string_view event, const Value& data) override;

    // {mode, stage} of the chest that the user has asked for last. The answer doesn't name its chapter, and
    // he may look at another one when it comes.
    static Value asked();

private:
    void showChest(int chest, const league::Chapter& told, bool isOpen);
    void showRewards(int chest, const Value& rewards);
    void showOpened(int chest);

    const Value mode, stage;
};
