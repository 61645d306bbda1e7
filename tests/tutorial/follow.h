// Does what the tutorial asks for, as somebody does who has never seen the game.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/sprites/sprite.h"
#include "foundation/support.h"
#include "tutorial/guide_manager.h"

// Where the tutorial's hand is; none while there is nothing to be tapped.
inline std::optional<Vec2> guidingHand()
{
    const auto overlay = GuideManager::state().guideLayer.lock();
    if (!overlay || overlay->children().empty()
        || !std::dynamic_pointer_cast<ClipNode>(overlay->children().front()))
        return std::nullopt;
    return overlay->children().back()->position();
}

// Where he stands in it.
inline std::string guideProgress()
{
    const GuideManager::State& at = GuideManager::state();
    return stage::runningScene()->name() + ", section " + std::to_string(int(at.modeSection)) + ", step "
        + std::to_string(at.guideStep) + ", row " + std::to_string(at.guideID);
}

// Taps what the hand points at, or drags it when the hand goes ahead; reads what is said. False while there
// is neither.
inline bool followGuide()
{
    const auto overlay = GuideManager::state().guideLayer.lock();
    if (!overlay || overlay->children().empty())
        return false;
    const std::optional<Vec2> hand = guidingHand();
    const Vec2 from = hand.value_or(Vec2{100, 300});
    stage::touchBegan(from);
    frames(2);
    const Vec2 to = hand ? guidingHand().value_or(from) : from;
    stage::touchMoved(to);
    frames(2);
    stage::touchEnded(to);
    stage::frame();
    return true;
}
