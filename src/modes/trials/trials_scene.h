// The trials: those of the VIPs, and above them, behind the second tab, the weekly ones.
#pragma once

#include "foundation/basic_scene.h"

class TrialsScene : public BasicScene {
public:
    // With `goesOn` the user is back from a match, and the weekly trials open where he has left them. With
    // `vipOnly` he sees the VIP trials first.
    TrialsScene(const Value& goesOn, const Value& vipOnly);
};
