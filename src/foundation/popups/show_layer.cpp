#include "foundation/popups/show_layer.h"

#include <utility>
#include <vector>

#include "core/log.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"

namespace {

constexpr int revealDarkness = 250;         // hides what may resemble the show
constexpr double rests = 0.1, lights = 0.2; // seconds
constexpr double farAhead = 100;            // seconds, beyond the end of every clip

}

ShowLayer::ShowLayer(int darkness, Ended ended)
    : cUIBaseLayer({0, 0, 0}, darkness)
    , next(std::move(ended))
{
}

std::shared_ptr<ShowLayer> ShowLayer::open(Ended ended)
{
    auto layer = std::make_shared<ShowLayer>(0, std::move(ended));
    layer->lightsUp = lights;
    layer->run(act::fadeTo(darkens, revealDarkness));
    if (const auto scene = SceneManager::shownScene())
        scene->add(layer, heights::popup);
    return layer;
}

void ShowLayer::play(Act act)
{
    acts.push_back(std::move(act));
    if (acts.size() == 1)
        begin();
}

// His name comes from a file, which is written for each general.
void ShowLayer::playGeneral(const Value& soul)
{
    play([soul](Node& stand) {
        IconManager::saveSanguoName(soul);
        const EffectPtr general = inMiddle(stand, cFX::createDrawHeroNew(soul));
        inMiddle(stand, cFX::createDrawHeroName());
        return general;
    });
}

// One that fails is over at once: the screen must not stay dark and locked.
void ShowLayer::begin()
{
    removeChildren(); // the act before may have left some in their last poses
    EffectPtr last;
    errors::guard("show", [&] { last = acts.front()(*this); });
    if (last)
        cFX::addAnimationEndEventHandle(last, [this] { end(); });
    else
        end();
}

void ShowLayer::end()
{
    acts.pop_front();
    if (!acts.empty())
        return begin();
    over = true;
    after(rests, [this](const Tick&) {
        lightUp();
        if (next)
            next();
    });
}

void ShowLayer::lightUp()
{
    if (lightsUp == 0)
        return removeSelf();
    for (const auto& part : children()) {
        part->passOpacity(true);
        part->run(act::fadeOut(lightsUp));
    }
    stopActions(); // it may still be darkening
    run(act::sequence({act::fadeOut(lightsUp), act::removeSelf()}));
}

void ShowLayer::letTouchesHurry()
{
    listen({.began =
                [this](const Touch&) {
                    hurry();
                    return false;
                },
        .beforeSubtree = true}); // that is, before the layer keeps the touch to itself
}

void ShowLayer::hurry() const
{
    const std::vector<std::shared_ptr<Node>> parts = children();
    for (const auto& part : parts)
        if (auto* const effect = dynamic_cast<Effect*>(part.get()))
            effect->skeleton.advance(farAhead);
}
