/*
 * Checks the stage as a whole: its sizes, the order of work within a frame, when it draws, how
 * window pixels become points, its pace and what closing releases. The tests step single frames by
 * hand, except for the one that lets the stage run by the real clock. Window changes and mouse
 * presses go through SDL, so they take the same way as those of a player.
 */
#include "engine/support.h"

#include <chrono>
#include <ctime>

#include <SDL.h>

#include "core/background.h"
#include "core/clock.h"
#include "core/files.h"
#include "engine/pictures/pixels.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/actions.h"

using testing::ElementsAre;

namespace {

struct StageFrames : StageTest { };

// Counts how often it is drawn.
struct Drawn : Node {
    int drawn = 0;
    void draw(Painter&) override { ++drawn; }
};

}

TEST(StageSizes, FollowTheWindowsShape)
{
    struct {
        int width, height;
        Size visible, area;
    } const rows[] = {
        {960, 640, {960, 640}, {960, 640}},
        {1136, 640, {1136, 640}, {1136, 640}},
        {2272, 1280, {1136, 640}, {1136, 640}},
        {1024, 768, {960, 640}, {960, 720}},
        {896, 640, {896, 640}, {896, 640}},
    };
    for (const auto& row : rows) {
        stage::open({.width = row.width, .height = row.height, .headless = true});
        EXPECT_EQ(stage::visibleSize(), row.visible) << row.width;
        EXPECT_EQ(stage::windowArea(), row.area) << row.width;
        EXPECT_EQ(stage::designSize(), Size(960, 640));
        EXPECT_EQ(Scene().size(), row.visible);
        stage::close();
    }
}

// Everything is registered in a different order from the one in which it must run. The mover asks
// for a new scene while it animates, and its own exit then marks the scene change as the last
// step.
TEST_F(StageFrames, RunInOneOrder)
{
    std::vector<std::string> events;
    const auto note = [&](std::string event) { return [&events, event] { events.push_back(event); }; };
    struct Mover : Node {
        Mover() { animateByItself(true); }
        void animate(double) override
        {
            events->push_back("animation");
            stage::replace(std::make_shared<Scene>());
        }
        void onExit() override { events->push_back("scene change"); }
        std::vector<std::string>* events = nullptr;
    };
    scene->make<Mover>().events = &events;
    scene->run(act::call(note("action")));
    scene->everyFrame(note("update"));
    scene->after(0, note("timer"));
    background::post(note("result"));
    scene->listen({.began = [&](const Touch&) { return events.push_back("touch"), false; }});
    stage::touchBegan({1, 1});
    stage::frame();
    EXPECT_THAT(
        events, ElementsAre("touch", "result", "timer", "update", "action", "animation", "scene change"));
}

TEST_F(StageFrames, DrawOnlyWhatHasChanged)
{
    Drawn& node = scene->make<Drawn>();
    // Keeps the node alive after its removal, so that its counter can still be read.
    const auto held = node.shared_from_this();
    stage::drawFrames(true);
    frames(3);
    EXPECT_EQ(node.drawn, 1);
    node.setPosition(3, 4);
    frames(3);
    EXPECT_EQ(node.drawn, 2);
    // Setting the same position again is no change and must not cause a drawing.
    node.setPosition(3, 4);
    frames(3);
    EXPECT_EQ(node.drawn, 2);
    timers::after(0, [&] { node.removeSelf(); });
    frames(3);
    EXPECT_EQ(node.drawn, 2) << "what removes itself is not in that frame's picture";
}

TEST_F(StageFrames, GoOnUndrawnInAMinimisedWindow)
{
    Drawn& node = scene->make<Drawn>();
    stage::drawFrames(true);
    frames(1);
    int updates = 0;
    // Moving in each frame makes every frame worth drawing, so the count of 1 shows that the
    // hidden window alone holds the drawing back.
    node.everyFrame([&] { node.setPosition(++updates, 0); });
    SDL_HideWindow(SDL_GL_GetCurrentWindow()); // nearest to it without a window manager
    frames(3);
    EXPECT_EQ(updates, 3);
    EXPECT_EQ(node.drawn, 1);
    SDL_ShowWindow(SDL_GL_GetCurrentWindow());
    frames(1);
    EXPECT_EQ(node.drawn, 2);
}

namespace {

// The red of the picture's middle.
int brightness()
{
    const std::string file = testing::TempDir() + "stage_test.png";
    stage::savePicture(file);
    const Pixels picture = Pixels::fromPng(files::readExact(file).value()).value();
    // Four bytes make a pixel, with red first. In a picture of 4 x 2 the middle is pixel 1 * 4 + 2
    // = 6, so its red is at byte 24.
    return picture.rgba[std::size_t(picture.height / 2 * picture.width + picture.width / 2) * 4];
}

}

TEST_F(StageFrames, FadeThroughBlack)
{
    const auto next = std::make_shared<Scene>();
    scene->make<ColourLayer>(Colour{100, 0, 0});
    next->make<ColourLayer>(Colour{200, 0, 0});
    stage::replace(next, 0.4);
    std::vector<int> shades;
    for (int i = 0; i < 6; ++i) {
        // The first frame takes no time and shows the fade at its start. Each further 0.1 s is a
        // quarter of it: 100 falls to 50 and to black in the first half, then the new scene rises
        // to 100 and 200.
        stage::frame(i == 0 ? 0 : 0.1);
        shades.push_back(brightness());
    }
    EXPECT_THAT(shades, ElementsAre(100, 50, 0, 100, 200, 200));
}

TEST_F(StageFrames, AResizedWindowScalesThePictureAndTheTouches)
{
    stage::drawFrames(true);
    stage::frame();
    // Two pixels make one unit, so the height of 1480 is 740 units: 640 visible and a bar of 50,
    // or 100 pixels, above and below.
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 1920, 1480);
    EXPECT_EQ(stage::visibleSize(), Size(960, 640));
    EXPECT_EQ(stage::windowArea(), Size(960, 740));
    Vec2 point;
    scene->listen({.began = [&](const Touch& touch) { return point = touch.point, false; }});
    SDL_Event press{};
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.x = 200;
    // SDL counts y from the top. This press is 160 pixels above the lower edge; without the bar 60
    // are left, which is 30 units.
    press.button.y = 1480 - 100 - 2 * 30; // above the lower bar of 100 pixels
    SDL_PushEvent(&press);
    stage::frame();
    EXPECT_EQ(point, Vec2(100, 30));
}

TEST_F(StageFrames, KeepTheirPaceAndLeaveTheProcessorIdle)
{
    clocks::release();
    int count = 0;
    timers::everyFrame([&] {
        if (++count == 15)
            stage::quit();
    });
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t used = std::clock();
    stage::run();
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    // Fifteen frames at 30 a second take half a second. The processor time below must stay far
    // under that, so waiting for the next frame may not be a busy loop.
    EXPECT_GE(seconds, 0.49);
    EXPECT_LT(seconds, 30); // a busy machine
    EXPECT_LT(double(std::clock() - used) / CLOCKS_PER_SEC, 0.1);
}

TEST_F(StageFrames, ClosingLeavesNothingBehind)
{
    scene->make<Node>().every(1, [] {});
    stage::push(std::make_shared<Scene>("covered"));
    stage::frame();
    stage::push(std::make_shared<Scene>("fading"), stage::usualFade);
    stage::notificationNode().make<Node>();
    stage::frame();
    // Closing now meets every state at once: a covered scene, a fade under way, a request not yet
    // carried out and a child of the notification node. The fixture's own reference has to go
    // first, or its scene would still be counted.
    stage::replace(std::make_shared<Scene>("asked for"));
    scene.reset();
    stage::close();
    const stage::Counts left = stage::counts();
    EXPECT_EQ(left.nodes, 0);
    EXPECT_EQ(left.timers, 0);
    EXPECT_EQ(left.scenes, 0);
}
