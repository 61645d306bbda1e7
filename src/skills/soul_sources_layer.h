// Where a general's souls can be won, with a way there. A popup over the running scene:
//
//     SoulSourcesLayer::open(skill, SoulSourcesLayer::Tries::ofReached);
//
// For that the campaign's stages have to be kept. Who isn't sure of them adds the popup himself, and calls
// showSources when the server has told them.
#pragma once

#include "foundation/basic_layer.h"
#include "foundation/heights.h"
#include "modes/sanguo/stages.h"
#include "skills/generals.h"

class SoulSourcesLayer : public BasicLayer {
public:
    explicit SoulSourcesLayer(const Value& skill);

    // Of whom today's tries are told: of all guardians whose city the map shows, or only of those whose turn
    // has come. The others have a "?".
    enum class Tries { ofRevealed, ofReached };
    void showSources(Tries known);

    static void open(const Value& skill, Tries known, int z = heights::popup);

private:
    void showSource(Widget& row, const generals::Source& source, const Value& stage, Tries known);

    const Value skill;
};
