#include "engine/support.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "core/clock.h"
#include "core/log.h"
#include "engine/texts/fonts.h"
#include "engine/texts/label.h"

// Keeps the graphics driver loaded to the end, so that the leak report of a sanitized build knows its blocks
// by name.
extern "C" int dlclose(void*)
{
    return 0;
}

// WINDOW=1136x640 shows whoever looks at the pictures of a test how it goes in such a window.
static stage::Settings inWindow(stage::Settings settings)
{
    if (const char* const size = std::getenv("WINDOW"))
        std::sscanf(size, "%dx%d", &settings.width, &settings.height);
    return settings;
}

// When tests begin, on the device and on its servers, whatever the day and wherever the machine is: a
// Wednesday, on which every mode is open.
static constexpr clocks::Date ordinaryDay{2015, 6, 10, 12};

StageTest::StageTest(const stage::Settings& settings)
{
    clocks::setDeviceZone(8);
    clocks::hold(double(clocks::seconds(ordinaryDay, clocks::Zone::device)));
    errors::setListener([this](const std::string& what) { errors.push_back(what); });
    fonts::setAlias("FZCuYuan.TTF", "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", 2);
    stage::open(inWindow(settings));
    stage::drawFrames(false);
    scene = std::make_shared<Scene>("test");
    stage::replace(scene);
    stage::frame();
}

void StageTest::TearDown()
{
    scene.reset();
    stage::close();
    clocks::release();
    clocks::setDeviceZone({});
    errors::setListener({});
    errors::setHook({}); // the game's own, where it has started
    EXPECT_THAT(errors, testing::IsEmpty());
}

void frames(int count, double step)
{
    for (int i = 0; i < count; ++i)
        stage::frame(step);
}

void pass(double seconds)
{
    frames(int(std::lround(seconds / stage::frameSeconds)));
}

void drag(Vec2 from, Vec2 to, int steps)
{
    stage::touchBegan(from);
    stage::frame();
    for (int i = 1; i <= steps; ++i) {
        stage::touchMoved(from + (to - from) * (double(i) / steps));
        stage::frame();
    }
    stage::touchEnded(to);
    stage::frame();
}
