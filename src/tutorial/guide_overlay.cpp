#include "tutorial/guide_overlay.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/sprites/sprite.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/heights.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int darkness = 160;
constexpr int corners = 90;
constexpr double roundness = 0.55; // the circle's radius, as a part of the target's width and height together
constexpr double ringEdge = 4;     // the ring is wider than the circle, which cuts it
constexpr double handWay = 170;    // how far to the right the dragging hand goes by itself

// The part of a target that its touches must begin in; the rest of it is out of reach, like all around it.
constexpr double margin = 0.08, share = 0.8;

Polygon circle(Vec2 centre, double radius)
{
    Polygon points;
    for (int i = 1; i <= corners; ++i) {
        const double angle = i * 2 * std::numbers::pi / corners;
        points.push_back(centre + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }
    return points;
}

// It is turned towards the goal, and carried for the rest of the way, wherever on it the effect stands.
EffectPtr draggingHand(const Node& from, const Node& to)
{
    const Vec2 start = onScreen(from).centre(), way = onScreen(to).centre() - start;
    EffectPtr hand = cFX::createTutorialHandMove();
    hand->setRotation(-vec::angle(way) * 180 / std::numbers::pi);
    hand->everyFrame([&hand = *hand, start, rest = vec::length(way) - handWay](const Tick&) {
        const double gone = hand.skeleton.placeOf("hand").value_or(Vec2()).x / handWay;
        hand.skeleton.setPosition(gone * rest - vec::distance(start, hand.position()), 0);
    });
    return hand;
}

// The pointer is made first: an overlay that nobody finishes would lock the screen.
void showHint(const Rect& target, const EffectPtr& pointer)
{
    const auto& [origin, size] = target;
    GuideOverlay& overlay = GuideOverlay::lay();
    overlay.dimAround(target);
    pointer->setPosition(target.centre());
    overlay.add(pointer);
    overlay.blockTouches({},
        Rect{origin + Vec2{margin * size.width, margin * size.height},
            {share * size.width, share * size.height}});
    ++GuideManager::state().guideStep;
}

}

Rect onScreen(const Node& node)
{
    return node.toScreen().bounds({{}, node.size()});
}

GuideOverlay& GuideOverlay::lay()
{
    GuideManager::removeGuide();
    const auto overlay = std::make_shared<GuideOverlay>();
    stage::runningScene()->add(overlay, heights::hand);
    GuideManager::state().guideLayer = overlay;
    return *overlay;
}

void GuideOverlay::dimAround(const Rect& target)
{
    const double radius = (target.size.width + target.size.height) * roundness;
    const Polygon hole = circle(target.centre(), radius);
    make<ClipNode>(hole, false).make<ColourLayer>(Colour{0, 0, 0}, darkness);
    const auto ring = Sprite::create("guide_s.png");
    if (!ring)
        return;
    ring->setPosition(target.centre());
    ring->setScale((2 * radius + ringEdge) / ring->size().width);
    make<ClipNode>(hole).add(ring);
}

void GuideOverlay::pointAt(const Rect& target)
{
    const Vec2 middle = stage::middle();
    const EffectPtr hand = cFX::createTutorialHand();
    if (target.size.width > target.size.height && target.left() > middle.x) {
        hand->setPosition(target.left(), target.centre().y);
        hand->setRotation(270);
    } else if (target.size.width > target.size.height) {
        hand->setPosition(target.right(), target.centre().y);
        hand->setScale(-1, 1);
        hand->setRotation(90);
    } else if (target.bottom() > middle.y) {
        hand->setPosition(target.centre().x, target.bottom());
        hand->setRotation(180);
    } else {
        hand->setPosition(target.centre().x, target.top());
    }
    add(hand);
}

void GuideOverlay::blockTouches(std::function<void()> tapped, std::optional<Rect> opening)
{
    TouchListener blocker;
    blocker.swallow = true;
    blocker.began = [opening](const Touch& touch) { return !opening || !opening->contains(touch.point); };
    if (tapped)
        blocker.ended = [tapped](const Touch&) { tapped(); };
    listen(std::move(blocker));
}

namespace GuideManager {

void guideMainScene(const Node& target)
{
    guideMainScene(onScreen(target));
}

void guideMainScene(const Rect& target)
{
    showHint(target, cFX::createTutorialHandNew());
}

void guideChangeScene(const Node& target)
{
    guideChangeScene(onScreen(target));
}

void guideChangeScene(const Rect& target)
{
    showHint(target, cFX::createTutorialHandMove());
}

void guideChangeScene(const Node& target, const Node& goal)
{
    showHint(onScreen(target), draggingHand(target, goal));
}

void guideDrop(const Node& goal, const Node& dragged)
{
    showHint(onScreen(goal), draggingHand(dragged, goal));
}

void guideAnimation()
{
    GuideOverlay::lay().blockTouches();
}

// Or one that was forgotten when another scene came to lie over its own.
void removeGuide()
{
    if (const auto overlay = state().guideLayer.lock())
        overlay->removeSelf();
    else if (const auto scene = stage::runningScene()) {
        const auto left = std::ranges::find_if(scene->children(),
            [](const auto& child) { return dynamic_cast<const GuideOverlay*>(child.get()) != nullptr; });
        if (left != scene->children().end())
            std::shared_ptr<Node>(*left)->removeSelf();
    }
    state().guideLayer.reset();
}

// When the change has failed, the overlay still lies there, and the next one must take its place.
void forgetGuideLayer()
{
    const auto overlay = state().guideLayer.lock();
    if (overlay && overlay->parent() != stage::runningScene().get())
        state().guideLayer.reset();
}

}
