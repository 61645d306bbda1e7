#include "core/wait.h"

#include <poll.h>

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "core/background.h"
#include "core/clock.h"

namespace {

// Seconds.
constexpr double lookEvery = 0.01;
constexpr double shortest = 1e-6; // what is less than the clocks can count would never pass

// After so many wakes in a row that changed nothing, what has arrived is not for this wait; it goes on
// without watching.
constexpr int idleWakes = 3;
constexpr double blindPause = 0.001;

std::function<bool()>& hook()
{
    static std::function<bool()> hook;
    return hook;
}

bool mayGoOn()
{
    background::progress();                   // else transfers would time out while nobody looks after them
    const std::function<bool()> now = hook(); // the hook may be replaced while it runs
    return !now || now();
}

// Answers whether something had arrived before the time was over.
bool pauseFor(double seconds, std::span<pollfd> watched)
{
    const bool arrived = poll(watched.data(), watched.size(), int(std::ceil(seconds * 1000))) > 0;
    if (!arrived)
        clocks::advance(seconds);
    return arrived;
}

}

bool waitUntil(const std::function<bool()>& condition, double limit, std::initializer_list<int> descriptors)
{
    std::vector<pollfd> watched;
    for (const int descriptor : descriptors)
        watched.push_back({descriptor, POLLIN, 0});
    const double end = clocks::monotonic() + limit;
    int wakes = 0;
    while (!condition()) {
        const double left = end - clocks::monotonic();
        if (!(left > 0) || !mayGoOn())
            return false;
        const bool arrived = wakes == idleWakes ? pauseFor(std::clamp(left, shortest, blindPause), {})
                                                : pauseFor(std::clamp(left, shortest, lookEvery), watched);
        wakes = arrived ? wakes + 1 : 0;
    }
    return true;
}

void sleepFor(double seconds)
{
    const double end = clocks::monotonic() + seconds;
    while (mayGoOn()) {
        const double left = end - clocks::monotonic();
        if (!(left > 0))
            return;
        const double step = std::clamp(left, shortest, lookEvery);
        if (clocks::held())
            clocks::advance(step);
        else
            poll(nullptr, 0, int(std::ceil(step * 1000)));
    }
}

void setWaitHook(std::function<bool()> newHook)
{
    hook() = std::move(newHook);
}
