/*
 * Counts the opaque covers and dark sheets of each frame and uses the last frame's counts to skip
 * what they hide. begin() sets what to wait for, and isHiding() holds until cover() or sheet()
 * reaches that number. After two frames in a row in which a view scrolled above the same last
 * sheet, keep() copies what lies below that sheet out of the window, and later frames get the copy
 * from show().
 */
#include "engine/pictures/below.h"

#include <utility>

#include "core/clock.h"
#include "engine/pictures/batch.h"
#include "engine/pictures/redraw.h"

namespace {

constexpr double longestStill = 1; // seconds, for whoever scrolls on and on

}

void Below::begin(const graphics::Target& window)
{
    const bool isSame = madeIn == graphics::generation() && window.x == target.x && window.y == target.y
        && window.width == target.width && window.height == target.height;
    // A frame that ended still hiding guessed wrong: its counts are dropped, so the next one hides
    // nothing.
    const bool wasWrong = isHiding();
    lastCover = wasWrong ? 0 : covers;
    const int before = std::exchange(movedOver, !wasWrong && scrollsOver == sheets ? sheets : 0);
    stillBelow = movedOver == before ? movedOver : 0; // one jump is no scroll
    if (!isSame || stillBelow != keptBelow || clocks::monotonic() - keptAt > longestStill)
        keptBelow = 0;
    waitsFor = keptBelow > 0 ? Kind::sheet : lastCover > 0 ? Kind::cover : Kind::none;
    target = window;
    covers = sheets = scrollsOver = 0;
}

void Below::cover()
{
    if (++covers == lastCover && waitsFor == Kind::cover)
        waitsFor = Kind::none;
}

void Below::sheet()
{
    // While a cover is awaited, what lies below this sheet hasn't been drawn and can't be copied.
    if (++sheets != stillBelow || waitsFor == Kind::cover)
        return;
    waitsFor == Kind::sheet ? show() : keep();
    stage::invalidate(); // when the list has come to rest, all is drawn as it is by then
}

void Below::scrolled()
{
    scrollsOver = sheets;
}

void Below::keep()
{
    // Shapes still waiting in the batch must reach the window before it is copied.
    batch().flush();
    if (madeIn != graphics::generation()) {
        texture = graphics::makeTexture(1, 1, GL_UNSIGNED_BYTE, nullptr);
        madeIn = graphics::generation();
    }
    glBindTexture(GL_TEXTURE_2D, texture);
    glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, target.x, target.y, target.width, target.height, 0);
    keptBelow = stillBelow;
    keptAt = clocks::monotonic();
}

void Below::show()
{
    waitsFor = Kind::none;
    constexpr std::array<std::uint8_t, 4> white{255, 255, 255, 255};
    const auto width = float(target.area.width), height = float(target.area.height);
    // Copied rows begin at the bottom, so v grows with y here.
    BatchVertex* const corners = batch().corners(4);
    corners[0] = {0, 0, 0, 0, white, 0, 0};
    corners[1] = {width, 0, 1, 0, white, 0, 0};
    corners[2] = {0, height, 0, 1, white, 0, 0};
    corners[3] = {width, height, 1, 1, white, 0, 0};
    static constexpr std::array<std::uint16_t, 6> order{0, 1, 2, 1, 2, 3};
    batch().draw({.texture = texture, .unscaled = true}, {{0, 0}, target.area}, 4, order);
}

// Never taken down, as the batch.
Below& belowPopup()
{
    static Below& only = *new Below;
    return only;
}
