// Where a general's souls can be won, with a way there. A popup over the running scene:
//
//     SoulSourcesLayer::open(skill, SoulSourcesLayer::Tries::ofReached);
//
// The sources are shown as soon as the campaign's stages are kept. Who asks for them while it is open calls
// showSources.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/heights.h"
#include "modes/sanguo/stages.h"
#include "skills/generals.h"

class SoulSourcesLayer : public BasicLayer {
public:
    // Of whom today's tries are told: of all guardians whose city the map shows, or only of those whose turn
    // has come. The others have a "?".
    enum class Tries { ofRevealed, ofReached };
    SoulSourcesLayer(const Value& skill, Tries known);
    void showSources();

    static std::shared_ptr<SoulSourcesLayer> open(const Value& skill, Tries known, int z = heights::popup);

private:
    void showSource(Widget& row, const generals::Source& source, const Value& stage) const;

    const Value skill;
    const Tries known;
};
