/*
 * Puts the VIP trials into the scene first and the weekly ones after them, unless `vipOnly` leaves
 * these out; showAnew then has nothing to refresh and reports success.
 */
#include "modes/trials/trials_scene.h"

#include "modes/trials/player_vip_trial_layer.h"

TrialsScene::TrialsScene(const Value& goesOn, const Value& vipOnly)
{
    const auto weekly = vipOnly ? nullptr : std::make_shared<PlayerTrialLayer>(bool(goesOn));
    make<PlayerVipTrialLayer>(weekly);
    add(weekly);
    weeklyTrials = weekly;
}

// The VIP trials always show what is known.
bool TrialsScene::showAnew()
{
    const auto weekly = weeklyTrials.lock();
    return !weekly || weekly->showAnew();
}
