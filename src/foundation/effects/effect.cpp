/*
 * Runs a skeleton as a decoration and passes on what happens in its clip. The constructor takes
 * over the skeleton's clock, so update advances it each frame, and play hooks hear to the events
 * of a clip that runs once. At the end hear marks the effect as ended and calls its handler;
 * update then removes it unless it is to be kept. Events also go to one listener shared by all
 * effects.
 */
#include "foundation/effects/effect.h"

#include <array>
#include <utility>
#include <vector>

#include "core/log.h"
#include "foundation/effects/effects.h"

namespace {

constexpr std::string_view additiveEnding = "_add"; // of clips that only add light
constexpr std::string_view lightEvent = "lightAura";

cFX::Listener& listener()
{
    static cFX::Listener hears;
    return hears;
}

std::string fileOf(std::string_view skeletonName, std::string_view ending)
{
    return std::string(skeletonName) + std::string(ending);
}

// The names stand in the order of the enum's values, which index them; a new event type needs its
// name at the same place.
std::string_view nameOf(SkeletonEvent::Type type)
{
    constexpr std::array<std::string_view, 4> names{"start", "complete", "end", "event"};
    return names[std::size_t(type)];
}

// A handler that fails must not keep the screens from hearing of the event.
void call(const std::function<void()>& handler)
{
    const std::function<void()> called = handler; // it may set another one
    if (called)
        errors::guard("effect", called);
}

}

Effect::Effect(std::string_view name, std::string_view atlasFile, double scale)
    : skeleton(make<Skeleton>(
        fileOf(name, ".json"), atlasFile.empty() ? fileOf(name, ".atlas") : std::string(atlasFile), scale))
    , skeletonName(name)
{
    // Otherwise the skeleton would also move by itself, besides the steps from update.
    skeleton.runByItself(false);
    everyFrame([this](const Tick& tick) { update(tick.step); });
}

void Effect::play(std::string_view clip, bool loop)
{
    skeleton.play(clip, loop);
    skeleton.setBlend(clip.ends_with(additiveEnding) ? Blend::oneOne : Blend::normal);
    // A looping clip gets no handler here, so its end doesn't mark the effect for removal.
    if (!loop)
        skeleton.onEvent([this](const SkeletonEvent& event) { hear(event); });
}

void Effect::update(double step)
{
    // Advancing comes first, so an end that is reported during the step removes the effect in the
    // same frame.
    skeleton.advance(step);
    if (ended && !bKeepAfterEnded)
        removeSelf();
}

void Effect::hear(const SkeletonEvent& event)
{
    if (event.type == SkeletonEvent::Type::end) {
        // Set before the handler runs, so hasEnded() is already true there. The handler can still
        // set bKeepAfterEnded, since the removal waits for update.
        ended = true;
        call(funcCallBack);
    } else if (event.type == SkeletonEvent::Type::event && bChechCustomEvent) {
        // The light is a child at z -1, so it goes when the effect goes.
        if (event.name == lightEvent)
            add(cFX::createLightCircle(), -1);
        call(eventFuncCallBack);
    }
    if (!listener())
        return;
    const Value news{{"type", nameOf(event.type)}, {"animation", event.clip}};
    if (event.type == SkeletonEvent::Type::event)
        news.set("eventData", {{"name", event.name}});
    listener()("animation", news);
}

namespace cFX {

EffectPtr createSkeletonEffect(
    std::string_view skeletonName, std::string_view clip, bool loop, std::string_view atlasFile, double scale)
{
    auto effect = std::make_shared<Effect>(skeletonName, atlasFile, scale);
    effect->play(clip, loop);
    return effect;
}

void playAlone(Node& parent, const EffectPtr& effect, Vec2 moved, int z)
{
    // Holds its own list of the children, because removeSelf changes the parent's while the loop
    // runs.
    const std::vector<std::shared_ptr<Node>> parts = parent.children();
    for (const auto& part : parts)
        if (const auto* const other = dynamic_cast<const Effect*>(part.get()); other
            && other->skeletonName == effect->skeletonName
            && other->skeleton.clip() == effect->skeleton.clip())
            part->removeSelf();
    inMiddle(parent, effect, moved, z);
}

void addAnimationEndEventHandle(const EffectPtr& effect, std::function<void()> handler)
{
    if (effect)
        effect->funcCallBack = std::move(handler);
}

void addAnimationHandleByEvent(const EffectPtr& effect, std::function<void()> handler)
{
    if (!effect)
        return;
    effect->eventFuncCallBack = std::move(handler);
    // Without this flag hear would skip the handler.
    effect->bChechCustomEvent = true;
}

// There is one listener: a new one replaces the last, and an empty one stops the news.
void setListener(Listener hears)
{
    listener() = std::move(hears);
}

}
