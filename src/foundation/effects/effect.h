// A decoration that moves: a skeleton that plays one clip, and what happens when that has ended.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/sprites/skeleton.h"

class Effect;
using EffectPtr = std::shared_ptr<Effect>;

// A clip that plays once tells the screens of its events, and at its end the effect is removed. A looping
// clip tells nothing and plays until somebody removes the effect.
class Effect : public Node {
public:
    Effect(std::string_view skeletonName, std::string_view atlasFile, double scale);

    Skeleton& skeleton; // the effect advances it
    const std::string skeletonName;

    bool bKeepAfterEnded = false;            // the effect stays in its last pose until this is switched off
    bool bChechCustomEvent = false;          // eventFuncCallBack is called
    std::function<void()> funcCallBack;      // the clip has ended
    std::function<void()> eventFuncCallBack; // the clip has reached an event of its own

    void play(std::string_view clip, bool loop);
    bool hasEnded() const { return ended; }

private:
    void update(double step);
    void hear(const SkeletonEvent& event);

    bool ended = false;
};

namespace cFX {

// Without an atlas the skeleton uses the one that has its own name.
EffectPtr createSkeletonEffect(std::string_view skeletonName, std::string_view clip, bool loop,
    std::string_view atlasFile = "", double scale = 1);

// As inMiddle, but what plays there of an earlier one goes first. For effects that answer a finger: their
// lights would pile up until all is white.
void playAlone(Node& parent, const EffectPtr& effect, Vec2 moved = {}, int z = 0);

// These do nothing when the effect is none, which creators answer for unknown kinds.
void addAnimationEndEventHandle(const EffectPtr& effect, std::function<void()> handler);
void addAnimationHandleByEvent(const EffectPtr& effect, std::function<void()> handler);

// Sets who hears of the events of clips that play once. Each comes as "animation" with the data {type,
// animation, eventData: {name}}.
using Listener = std::function<void(std::string_view event, const Value& data)>;
void setListener(Listener listener);

}
