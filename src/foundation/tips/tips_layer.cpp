/*
 * Makes tooltips, sets them beside the touched point of their anchor and remembers the newest in
 * one shared weak pointer. A press on a held icon creates a panel and adds it to the scene; the
 * release reaches it through that pointer, so nothing has to pass between the two events. The
 * scene owns the panel.
 */
#include "foundation/tips/tips_layer.h"

#include <algorithm>

#include "engine/stage/stage.h"
#include "foundation/tips/tips_parts.h"

namespace {

std::weak_ptr<Panel>& lastTip()
{
    static std::weak_ptr<Panel> tip;
    return tip;
}

std::shared_ptr<Panel> newTip()
{
    const auto tip = std::make_shared<Panel>();
    lastTip() = tip;
    return tip;
}

// Above the finger, else below it; never beyond the sides of the screen.
Vec2 placeOf(Size tip, const Widget& anchor)
{
    // A tooltip of 260x150 on a screen of 960x640, with the finger at (900, 560) on an anchor 80
    // high: x is cut from 770 to 700; above would be 600, over the limit of 490, so below is
    // taken, 370.
    const Size screen = stage::visibleSize();
    const Vec2 finger = anchor.touchStart();
    const double x = std::max(std::min(finger.x - tip.width / 2, screen.width - tip.width), 0.0);
    const double halfAnchor = anchor.size().height / 2;
    const double above = finger.y + halfAnchor, below = finger.y - halfAnchor - tip.height;
    const double highest = screen.height - tip.height;
    return {x, above <= highest ? above : below >= 0 ? below : highest};
}

Vec2 placeAtSide(Size tip, const Widget& anchor)
{
    const Vec2 finger = anchor.touchStart();
    return {finger.x + anchor.size().width, std::max(finger.y - tip.height / 2, 0.0)};
}

}

namespace tips_layer {

void explainWhileHeld(Widget& icon, const Value& id, const Value& subId, int z)
{
    icon.onTouch([&icon, id, subId, z](TouchEvent event, const Touch&) {
        if (event == TouchEvent::began)
            stage::runningScene()->add(createTips(id.isNone() ? Value(icon.tag()) : id, subId, icon), z);
        else if (event != TouchEvent::moved)
            tipsRemove();
    });
}

std::shared_ptr<Panel> createTips(const Value& id, const Value& subId, const Widget& anchor, bool atSide)
{
    // Forgotten even when there is no id, so a later tipsRemove doesn't take away an older
    // tooltip.
    lastTip().reset();
    if (id.isNone())
        return nullptr;
    const auto made = newTip();
    Tip tip(*made);
    describe(tip, id.number(), subId);
    // Only after describe is the size known on which both placements depend.
    made->setPosition(atSide ? placeAtSide(made->size(), anchor) : placeOf(made->size(), anchor));
    return made;
}

std::shared_ptr<Panel> createSuperSigninTips(
    const Widget& anchor, std::string_view title, std::string_view text)
{
    const auto made = newTip();
    Tip tip(*made);
    tip.open({260, 150});
    tip.title({12, 0}, title, {});
    tip.paragraph(110, text);
    made->setPosition(placeOf(made->size(), anchor));
    return made;
}

void tipsRemove()
{
    if (const auto tip = lastTip().lock())
        tip->removeSelf();
    lastTip().reset();
}

}
