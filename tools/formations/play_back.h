// Runs a set play of the formation editor on the court, seen from above at a slant, until somebody scores.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "match/court/match.h"

class cFormation_playBack : public Scene {
public:
    // The document's play with that number, from 1 to 40.
    static std::shared_ptr<cFormation_playBack> create(const Value& document, int play);
    cFormation_playBack(const Value& document, int play);

    const court::Match& running() const { return match; }

private:
    void step(double seconds);
    void follow();

    simulation::MatchReport report;
    court::Match match;
    Sprite& plan;
    std::vector<std::pair<const court::Player*, Node*>> players;
    Node* ball = nullptr;
    double elapsed = 0;
};
