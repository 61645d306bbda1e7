// A decoration that moves: a skeleton that plays one clip, and what happens when that has ended.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/skeleton.h"

class Effect;
using EffectPtr = std::shared_ptr<Effect>;

// A clip that plays once tells the screens of its events and takes the effect off the stage at its end. A
// looping one goes on in silence until somebody removes it.
class Effect : public Node {
public:
    Effect(std::string_view skeletonName, std::string_view atlasFile, double scale);

    Skeleton& skeleton; // moves only with its effect

    bool bKeepAfterEnded = false;       // stays in its last pose; turned off later, the effect leaves then
    bool bChechCustomEvent = false;     // the clip's own events count too
    std::function<void()> funcCallBack; // the clip has ended
    std::function<void()> eventFuncCallBack; // the clip has reached an event of its own

    void play(std::string_view clip, bool loop);

private:
    void update(double step);
    void hear(const SkeletonEvent& event);

    bool ended = false;
};

namespace cFX {

// Without an atlas the skeleton wears the one of its own name.
EffectPtr createSkeletonEffect(std::string_view skeletonName, std::string_view clip, bool loop,
    std::string_view atlasFile = "", double scale = 1);

// These do nothing without an effect, as a creator gives none for an unknown kind.
void addAnimationEndEventHandle(const EffectPtr& effect, std::function<void()> handler);
void addAnimationHandleByEvent(const EffectPtr& effect, std::function<void()> handler);
void setKeepAfterEnded(const EffectPtr& effect, bool keep);
void setCheckCustomEvent(const EffectPtr& effect, bool check);

// Who hears of the events of clips that play once: "animation" with {type, animation, eventData: {name}}.
using Listener = std::function<void(std::string_view event, const Value& data)>;
void setListener(Listener listener);

}
