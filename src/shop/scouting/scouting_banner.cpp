/*
 * Shows five pictures in a scroll view that goes round without an end, with a check box for each
 * to mark the current one. The finger and advance share `page`: a drag is settled by scrolling to
 * a whole page, and nothing advances while the view is held.
 */
#include "shop/scouting/scouting_banner.h"

#include <string>

#include "core/text.h"
#include "engine/widgets/image.h"

namespace scouting {

namespace {

// The extra page at the end repeats the first picture.
constexpr int pictures = 5, pages = pictures + 1;
constexpr double turning = 0.6; // seconds
constexpr double settling = 0.01;

}

Banner::Banner(const Node& screen)
    : view(screen.get<ScrollView>("ScrollView_Image"))
{
    const Size size = view.size();
    view.setInnerSize({size.width * pages, size.height});
    for (int n = 0; n < pages; ++n) {
        auto& picture
            = view.make<Image>(text::format("Purchase-Show-Publicity-%d-ip.png", {n % pictures + 1}));
        picture.setSize(size);
        picture.setAnchor({0, 0});
        picture.setPosition(n * size.width, 0);
    }
    for (int n = 0; n < pictures; ++n) {
        marks[std::size_t(n)] = &screen.get<CheckBox>("CheckBox_" + std::to_string(n + 1));
        marks[std::size_t(n)]->setTouchable(false);
        marks[std::size_t(n)]->setChecked(n == 0);
    }
    view.onTouch([this](TouchEvent event, const Touch&) {
        if (event == TouchEvent::began)
            isHeld = true;
        else if (event != TouchEvent::moved)
            letGo();
    });
    view.listen({.wheel = [](Vec2) { return true; }}); // it would leave a picture half way
}

CheckBox& Banner::mark() const
{
    return *marks[std::size_t(page % pictures)];
}

void Banner::advance()
{
    if (isHeld)
        return;
    mark().setChecked(false);
    // Page 5 looks like page 0. So the view can jump to the start unseen and then scroll on to
    // page 1.
    if (++page == pages) {
        page = 1;
        view.jumpTo({.x = 0});
    }
    goBack();
    mark().setChecked(true);
}

// The view still has to end its own scrolling.
void Banner::letGo()
{
    // Has to be cleared first, or advance would return at once.
    isHeld = false;
    view.after(settling, [this](const Tick&) {
        // A drag to the right returns to the current page, not to the one before.
        if (view.lastDrag() == DragDirection::right)
            goBack();
        else
            advance();
    });
}

void Banner::goBack()
{
    // In percent of the way: page 1 is at 20, page 5 at 100.
    view.scrollTo({.x = page * 100.0 / pictures}, turning);
}

}
