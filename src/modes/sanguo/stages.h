// The Three-Kingdoms campaign as it stands for the user: which cities and strongholds the map shows him, and
// what he meets at one of them.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"

namespace sanguo {

// A stage's record is what the server tells of it, and `bUnlocked`: a city can be seen before it is unlocked.
struct Revealed {
    Value list;
    Value byId; // the same records, by the ids that the map and the tables have
};

// Where somebody has been beaten, the user sees what lies next to it. Without stages he is new here, and
// begins at his club's first city. The records in the answer are copies of those that the server has told.
Revealed allUnlockedStages(const Value& stages);

// Writes into a record what the server has told anew of its stage, which is unlocked.
void renew(const Value& record, const Value& told);

// The hardest unlocked city, as the id of the map. There is always one.
std::string defaultStage(const Value& revealed);

inline constexpr int movesForMatch = 1; // action points

// What the user wants to fight: a stage, and which of its guardians.
struct Target {
    std::string stage;
    int guardian = 1;
    Value record; // nothing for a stage that isn't revealed

    Value city() const; // its row; nothing for a stronghold
    double id() const;  // as messages number it
    double difficulty() const;
    bool isLocked() const;
    int guardians() const;
    int beaten() const { return record["stage_progress"].integer(); }
    int next() const; // the guardian whose turn it is
    int triesLeft() const;
    Value club() const;  // against which it is played
    Value power() const; // of that club
};

}
