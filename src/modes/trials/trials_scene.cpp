#include "modes/trials/trials_scene.h"

#include <memory>

#include "modes/trials/player_trial_layer.h"
#include "modes/trials/player_vip_trial_layer.h"

TrialsScene::TrialsScene(const Value& goesOn, const Value& vipOnly)
{
    const auto weeklyTrials = vipOnly ? nullptr : std::make_shared<PlayerTrialLayer>(bool(goesOn));
    make<PlayerVipTrialLayer>(weeklyTrials);
    add(weeklyTrials);
}
