/*
 * Plays the show after a gained star. The constructor fills in everything while it is hidden and
 * slides the panel in; then two chains run side by side, showStar() and showRow(), each step
 * starting the next. A tap on the panel removes the layer and calls the given function.
 */
#include "players/stars/star_success.h"

#include <array>
#include <string>
#include <utility>

#include "core/text.h"
#include "foundation/user/power.h"
#include "players/portrait.h"
#include "players/role_update.h"
#include "players/stars/star_costs.h"

namespace {

// Has to match the number of compare() calls in showGrowth(), since showRow() counts up to it to
// find its panels.
constexpr int rows = 11; // combat power, salary and the nine attributes
// The next row starts before the last one has finished, 0.08 against 0.1 seconds, so they overlap.
// The eleventh starts about 0.8 seconds after the first.
constexpr double slideSeconds = 0.3, rowSeconds = 0.1, untilNextRow = 0.08;
constexpr double starScale = 4, starSeconds = 0.2, settleSeconds = 0.1;
constexpr int starOpacity = 200;

}

StarSuccess::StarSuccess(const Role& old, const Role& now, std::function<void()> done)
    : BasicLayer("JRV_Player_Update_Succeed.json")
    , stars(now.stars())
{
    for (const std::string_view picture : {"Image_Man_Shadow", "Image_Man"})
        portrait::showPicture(get<Image>(picture), now.id());
    showGrowth(old, now);
    // All the stars are hidden here, and those beyond the player's number stay so, because
    // showStar() never reaches them.
    for (int star = 1; star <= players::mostStars; ++star) {
        auto& shown = get<Widget>(text::format("Image_Star%d/Star", {star}));
        shown.setScale(starScale);
        shown.setOpacity(starOpacity);
        shown.setVisible(false);
    }

    auto& panel = get<Widget>("Panel_74");
    panel.onTap([this, done = std::move(done)] {
        removeSelf();
        done();
    });
    // Starts one panel width to the left of its place, out of which the slide brings it to the
    // origin.
    panel.setPosition(-panel.size().width, 0);
    panel.run(act::sequence({act::moveTo(slideSeconds, {}), act::call([this] {
                                 showStar(1);
                                 showRow(1);
                             })}));
}

void StarSuccess::showGrowth(const Role& old, const Role& now)
{
    auto compare = [this, row = 0](double before, double after) mutable {
        auto& panel = get<Widget>(text::format("Info_Panel%d", {++row}));
        panel.get<Widget>("Old").setText(text::number(before));
        panel.get<Widget>("New").setText(text::number(after));
        // Half a width to the left and transparent; showRow() moves it back by the same distance
        // while fading it in.
        panel.setPosition(panel.position() - Vec2{panel.size().width / 2, 0});
        panel.passOpacity(true); // to the figures, too, which stand in a row within the row
        panel.setOpacity(0);
    };
    compare(old.power(), now.power());
    compare(old.salary(), now.salary());
    for (const std::string_view attribute : role_update::attributes)
        compare(old[attribute].number(), now[attribute].number());
}

void StarSuccess::showStar(int star)
{
    if (star > stars)
        return;
    auto& shown = get<Widget>(text::format("Image_Star%d/Star", {star}));
    shown.setVisible(true);
    shown.run(act::fadeTo(starSeconds, 255));
    // The star shrinks from 4 to 0.9 and then settles at 1. The next one starts at the turning
    // point, while this one is still settling.
    shown.run(act::sequence({act::scaleTo(starSeconds, 0.9), act::call([this, star] { showStar(star + 1); }),
        act::scaleTo(settleSeconds, 1)}));
}

void StarSuccess::showRow(int row)
{
    auto& panel = get<Widget>(text::format("Info_Panel%d", {row}));
    panel.run(act::fadeIn(rowSeconds));
    panel.run(act::moveBy(rowSeconds, {panel.size().width / 2, 0}));
    if (row < rows)
        after(untilNextRow, [this, row] { showRow(row + 1); });
}
