// The window and the frame loop.
#include "engine/stage/stage.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>
#include <utility>

#include "core/background.h"
#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"
#include "core/wait.h"
#include "engine/pictures/below.h"
#include "engine/pictures/graphics.h"
#include "engine/pictures/painter.h"
#include "engine/pictures/texture.h"
#include "engine/stage/stage_parts.h"

namespace {

// Seconds.
constexpr double longestStep = 0.1;  // what blocked longer doesn't make the game jump
constexpr double redrawPause = 0.05; // between two pictures during a wait

constexpr double narrowest = 1.4; // width to height; below it the design area is shown whole, with bars

struct State {
    stage::Settings settings;
    bool open = false;
    SDL_Window* window = nullptr; // a headless stage gets it when something is first drawn
    SDL_GLContext context = nullptr;
    Size design{960, 640}, visible{960, 640};
    bool closing = false;
    bool drawsFrames = true;
    unsigned long frame = 0;
    bool running = false; // by the clock, not stepped by hand
    bool heldClocks = false;
    double lastDrawn = 0; // or the frame's beginning, if that was later
    bool serving = false; // a wait
    std::function<void()> redrawHook;
    std::vector<std::shared_ptr<Node>> removed;
};

// Never freed: nodes that end with the program still report to it.
State& state()
{
    static State& state = *new State;
    return state;
}

// The part of the window that shows the picture, the rest being bars.
struct View {
    double scale; // window units a point
    Vec2 offset;  // of the picture's lower left corner from the window's
    Size window;
};

View viewIn(Size window)
{
    const Size visible = state().visible;
    const double scale = std::min(window.width / visible.width, window.height / visible.height);
    return {scale, {(window.width - visible.width * scale) / 2, (window.height - visible.height * scale) / 2},
        window};
}

Size windowSize()
{
    if (!state().window)
        return {double(state().settings.width), double(state().settings.height)};
    int width = 0, height = 0;
    SDL_GetWindowSize(state().window, &width, &height);
    return width > 0 && height > 0 ? Size{double(width), double(height)} : state().visible;
}

Size pixelSize()
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(state().window, &width, &height);
    return {double(width), double(height)};
}

void draw()
{
    graphics::needContext();
    stage::beginPicture();
    const View view = viewIn(pixelSize());
    const auto pixels = [](double length) { return int(std::lround(length)); };
    glViewport(pixels(view.offset.x), pixels(view.offset.y), pixels(state().visible.width * view.scale),
        pixels(state().visible.height * view.scale));
    const auto paint = [] {
        scenes::paint(painting::begin(state().visible));
        painting::end();
    };
    errors::guard("drawing", [&paint] {
        paint();
        if (belowPopup().isHiding()) // the popup has closed
            paint();
    });
}

bool isHidden()
{
    constexpr unsigned hidden = SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN;
    return state().window && (SDL_GetWindowFlags(state().window) & hidden) != 0;
}

void show()
{
    if (!state().open || !state().drawsFrames || !stage::isOutOfDate() || isHidden())
        return;
    draw();
    SDL_GL_SwapWindow(state().window);
}

// What they hold may be let go of in turn, and that in turn.
void freeRemoved()
{
    timers::sweep();
    touches::sweep();
    while (!state().removed.empty())
        const auto freed = std::exchange(state().removed, {});
}

// Keeps the window served while a handler blocks. Answers whether it may go on waiting.
bool serveWait()
{
    if (state().closing || std::exchange(state().serving, true))
        return !state().closing;
    input::collect(true);
    if (state().redrawHook && clocks::monotonic() - state().lastDrawn >= redrawPause - timeTolerance) {
        state().lastDrawn = clocks::monotonic();
        const auto hook = state().redrawHook; // it may replace itself
        errors::guard("waiting", hook);
        show();
    }
    state().serving = false;
    return !state().closing;
}

// Frames that are stepped by hand take the clocks with them, until the stage closes.
void passByHand(double seconds)
{
    if (!clocks::held()) {
        clocks::hold(double(clocks::microseconds()) / 1e6);
        state().heldClocks = true;
    }
    clocks::advance(seconds);
}

[[noreturn]] void failToOpen(const std::string& why)
{
    throw std::runtime_error("The game's window can't be opened: " + why);
}

void startVideo()
{
    if (state().settings.headless) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    }
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        failToOpen(SDL_GetError());
    // Without a display SDL draws into memory, where nobody would see the game.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!state().settings.headless && (driver == "offscreen" || driver == "dummy"))
        failToOpen("there is no display");
}

}

void graphics::needContext()
{
    if (state().context || !state().open)
        return;
    const stage::Settings& settings = state().settings;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    if (!state().window)
        state().window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED,
            SDL_WINDOWPOS_CENTERED, settings.width, settings.height,
            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (state().window)
        state().context = SDL_GL_CreateContext(state().window);
    if (!state().context)
        failToOpen(SDL_GetError());
    SDL_GL_SetSwapInterval(0); // the loop keeps its own time, however fast the screen is
}

bool graphics::drawsFrames()
{
    return state().drawsFrames;
}

namespace stage {

void open(const Settings& settings)
{
    if (state().open)
        close();
    state().settings = settings;
    state().open = true;
    state().design = {settings.designWidth, settings.designHeight};
    state().visible = state().design;
    if (settings.width >= settings.height * narrowest)
        state().visible.width = state().design.height * settings.width / settings.height;
    try {
        startVideo();
        if (!settings.headless)
            graphics::needContext();
    } catch (const std::runtime_error&) {
        close();
        throw;
    }
    SDL_StopTextInput(); // until an edit box asks for it
    setWaitHook(serveWait);
}

void close()
{
    touches::cancelAll();
    scenes::closeAll();
    timers::reset();
    freeRemoved();
    input::reset();
    setWaitHook({});
    if (state().context) {
        painting::close();
        SDL_GL_DeleteContext(state().context);
    }
    if (state().window)
        SDL_DestroyWindow(state().window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    if (state().heldClocks)
        clocks::release();
    state() = {};
    stage::invalidate(); // another one begins with a picture
}

void run()
{
    using Clock = std::chrono::steady_clock;
    constexpr auto pause
        = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(frameSeconds));
    state().running = true;
    Clock::time_point next = Clock::now();
    double last = clocks::monotonic();
    while (!state().closing) {
        const double now = clocks::monotonic();
        frame(now - std::exchange(last, now));
        next = std::max(next + pause, Clock::now());
        std::this_thread::sleep_until(next);
    }
    state().running = false;
}

void quit()
{
    state().closing = true;
}

bool closing()
{
    return state().closing;
}

void frame(double seconds)
{
    if (!state().running)
        passByHand(seconds);
    ++state().frame;
    state().lastDrawn = clocks::monotonic();
    const double step = std::min(seconds, longestStep);
    input::deliver();
    background::deliver();
    timers::runDue(step);
    timers::runUpdates(step);
    StageAccess::move(step);
    scenes::carryOut(step);
    show();
    freeRemoved();
}

unsigned long frameNumber()
{
    return state().frame;
}

bool timeRunsFor(const Node& node)
{
    return node.onStage() && !scenes::isLeaving(node);
}

Size designSize()
{
    return state().design;
}

Size visibleSize()
{
    return state().visible;
}

Vec2 visibleOrigin()
{
    return {0, 0};
}

Vec2 middle()
{
    const Size area = visibleSize();
    return visibleOrigin() + Vec2{area.width / 2, area.height / 2};
}

Size windowArea()
{
    const View view = viewIn(windowSize());
    return {view.window.width / view.scale, view.window.height / view.scale};
}

Vec2 fromWindow(Vec2 point)
{
    const View view = viewIn(windowSize());
    return {
        (point.x - view.offset.x) / view.scale, (view.window.height - point.y - view.offset.y) / view.scale};
}

Vec2 toWindow(Vec2 point)
{
    const View view = viewIn(windowSize());
    return {
        point.x * view.scale + view.offset.x, view.window.height - (point.y * view.scale + view.offset.y)};
}

void redrawWhileWaiting(std::function<void()> hook)
{
    state().redrawHook = std::move(hook);
}

void keepUntilFrameEnds(std::shared_ptr<Node> removed)
{
    state().removed.push_back(std::move(removed));
}

void drawFrames(bool on)
{
    if (on)
        graphics::needContext();
    state().drawsFrames = on;
}

void savePicture(std::string_view path)
{
    if (!state().drawsFrames)
        draw(); // texts are as sharp as the picture before has shown them
    draw();
    const Size size = pixelSize();
    const Pixels picture = painting::readWindow(int(size.width), int(size.height));
    SDL_GL_SwapWindow(state().window);
    if (!files::writeExact(std::string(path), picture.toPng()))
        throw std::runtime_error("The picture can't be written: " + std::string(path));
}

Counts counts()
{
    return {StageAccess::countNodes(), timers::count(), textures::count(), scenes::count()};
}

}
