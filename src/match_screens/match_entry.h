// Which match is played, as the mode's screen says it when it opens scene_mode::battle.
#pragma once

#include "core/value.h"
#include "match/court/kinds.h"

struct MatchEntry {
    explicit MatchEntry(const Value& entry)
        : record(entry)
        , mode(static_cast<court::MATCH_MODE>(entry["match"].integer()))
        , stage(entry["stage"])
        , isHome(entry["isHome"].truth())
        , hadWon(entry["hadWon"].truth() || court::isPVPMatch(mode))
    {
    }

    Value record;
    court::MATCH_MODE mode;
    Value stage;
    bool isHome; // the user's club plays on its own floor
    bool hadWon; // there is nothing left to be won but rewards: he may skip what he likes
};
