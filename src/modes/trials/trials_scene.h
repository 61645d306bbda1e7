// The trials: those of the VIPs, and above them, behind the second tab, the weekly ones.
#pragma once

#include <memory>

#include "foundation/screens/basic_scene.h"
#include "modes/trials/player_trial_layer.h"

class TrialsScene : public BasicScene {
public:
    // With `goesOn` the user is back from a match, and the weekly trials open where he has left them. With
    // `vipOnly` he sees the VIP trials first.
    TrialsScene(const Value& goesOn, const Value& vipOnly);

    bool showAnew() override;

private:
    std::weak_ptr<PlayerTrialLayer> weeklyTrials; // none when he sees the others first
};
