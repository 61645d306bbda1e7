/*
 * Shows the progress by laying a full bar on the screen and hiding the part that isn't reached
 * yet, while a ball and a percentage follow the same numbers.
 */
#include "startup/update/update_screen.h"

#include "core/text.h"
#include "engine/sprites/skeleton.h"
#include "foundation/screens/backdrop.h"

namespace {

constexpr Size barSize{628, 100};
constexpr double barHeight = 100, ballHeight = 130; // above the screen's lower edge

std::shared_ptr<Skeleton> animation(std::string_view clip)
{
    auto figure = std::make_shared<Skeleton>("jindutiao.json", "jindutiao.atlas");
    figure->play(clip, true);
    return figure;
}

}

UpdateScreen::UpdateScreen()
    : Scene("assetsDownLoad")
    , unfilled(std::make_shared<ClipNode>(Polygon{}, false))
    , ball(animation("qiu"))
    , percentage(std::make_shared<Label>("", TextStyle{.size = 20, .outline = 2}))
{
    addBackdrop(*this, "Login-Background-ip.png");
    const auto frame = Sprite::create("XMAS-Avatar-Progress-Background-ip.png", From::file);
    const auto bar = animation("jindutiao");
    add(frame);
    add(unfilled);
    unfilled->add(bar);
    add(percentage);
    add(ball);
    for (const std::shared_ptr<Node>& node :
        std::initializer_list<std::shared_ptr<Node>>{frame, bar, percentage})
        if (node)
            node->setPosition(size().width / 2, barHeight);
    // Places the ball and the cover before the first package reports; all is 1 because show()
    // divides by it.
    show(0, 1);
    percentage->setName("Percentage");
    percentage->setText("");
}

void UpdateScreen::show(int done, int all)
{
    // On a screen 1000 wide the bar starts at 500 - 314 = 186, and 1 of 4 packages puts the end at
    // 186 + 157 = 343.
    const double end = size().width / 2 - barSize.width / 2 + barSize.width * done / all;
    const double low = barHeight - 30, high = low + barSize.height, beyond = end + barSize.width;
    // The cover is as wide as the full bar, so it reaches the bar's right edge however little is
    // done.
    unfilled->setShape({{end, low}, {beyond, low}, {beyond, high}, {end, high}});
    ball->setPosition(end, ballHeight);
    percentage->setText(text::format("%d%%", {100 * done / all}));
}
