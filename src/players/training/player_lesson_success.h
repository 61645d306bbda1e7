// A player has broken through to the next tier of his training: what he is called now, and how much better he
// has become.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "foundation/user/role.h"

class PlayerLessonSuccess : public BasicLayer {
public:
    // The player's record before and after, and the row of the breakthrough that he has made. What it covers
    // is hidden until the user has read it.
    PlayerLessonSuccess(Node& covered, const Value& before, const Role& after, const Value& breakthrough);

private:
    void showTiers(const Value& breakthrough, const Value& next);
    void showPlayer(const Role& role, int tier);
    void showAttributes(const Value& before, const Value& after);
};
