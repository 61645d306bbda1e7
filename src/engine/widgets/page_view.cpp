/*
 * Lays its children side by side in places as wide as the view and scrolls to one of them. Finger,
 * wheel and callers all turn pages through turnTo(), which sets current at once, before the
 * movement. cameToRest() calls the handler afterwards, if current differs from reported.
 */
#include "engine/widgets/page_view.h"

#include <algorithm>
#include <cmath>

#include "core/log.h"

namespace {
constexpr double turningSpeed = 300; // points a second: a flick turns the page, however short
}

PageView::PageView()
{
    setDirection(ScrollDirection::horizontal);
}

PageView::PageView(Size size)
    : PageView()
{
    PageView::setSize(size);
}

void PageView::addPage(std::shared_ptr<Node> page)
{
    add(std::move(page));
    arrange();
}

void PageView::removePages()
{
    removeChildren();
    current = reported = 0;
    arrange();
}

void PageView::setSize(Size size)
{
    ScrollView::setSize(size);
    arrange();
}

void PageView::arrange()
{
    double left = 0;
    for (const auto& page : children()) {
        const Rect box = page->box();
        page->setPosition(page->position() + Vec2{left, 0} - box.origin);
        left += size().width;
    }
    setInnerSize({left, 0});
    turnTo(current, 0);
}

void PageView::turnTo(int page, double seconds)
{
    current = std::clamp(page, 0, std::max(pageCount() - 1, 0));
    const double last = pageCount() - 1;
    // Of 5 pages, page 3 stands at 3 / 4 * 100 = 75 percent. A single page would divide by zero.
    scrollTo({last > 0 ? current / last * 100 : 0, {}}, seconds);
    // A jump has no movement whose end would report the page.
    if (seconds <= 0)
        cameToRest();
}

void PageView::released(Vec2 fingerSpeed)
{
    const double place = size().width > 0 ? scrolled().x / size().width : 0;
    double page = std::round(place);
    // At place 1.2 a flick forward gives page 2, while a slow release rounds to 1.
    if (std::abs(fingerSpeed.x) > turningSpeed)
        page = fingerSpeed.x > 0 ? std::ceil(place) : std::floor(place);
    turnTo(std::clamp(int(page), current - 1, current + 1));
}

// However far the wheel was turned, the next page has to come first.
bool PageView::rolled(Vec2 way)
{
    if (way.x == 0 || pageCount() < 2 || !touchable())
        return false;
    if (!runs())
        turnTo(current + (way.x < 0 ? 1 : -1));
    return true;
}

void PageView::cameToRest()
{
    if (std::exchange(reported, current) == current)
        return;
    const auto handler = turnHandler;
    if (handler)
        errors::guard(name(), [&] { handler(current); });
}

void PageView::onTurned(std::function<void(int)> handler)
{
    turnHandler = std::move(handler);
}

std::shared_ptr<Node> PageView::copy() const
{
    auto twin = std::make_shared<PageView>();
    copyScrollViewTo(*twin);
    // Both are set, so that the twin doesn't report a page it merely started with.
    twin->current = twin->reported = current;
    return twin;
}
