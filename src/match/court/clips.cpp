/*
 * Finds the drawing for a direction and the timing of each clip, and plays a clip's time forward.
 * sectorOf and facingOf turn a direction into a digit, clipName joins it to the clip's name, and
 * ClipTimings looks that name up in a skeleton. ClipRun::start takes a timing from there, and
 * advance then tells of its events as their time comes.
 */
#include "match/court/clips.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <string_view>

namespace court {

namespace {

struct Usual {
    std::string_view name;
    double length;
    std::optional<ClipTiming::Event> event = {};
    bool loops = false;
    bool directed = true; // drawn for each digit
};

// Indexed by Clip, so the rows must keep the order of that enum.
constexpr std::array<Usual, clipCount> usual{{
    {"Block", 0.9},
    {"box out", 3.2},
    {"Catch", 0.5, ClipTiming::Event{0.36, ClipEvent::ball_get}},
    {"Dribble", 0.56, {}, true},
    {"Dunk", 1.1},
    {"Shoot", 1.1, ClipTiming::Event{0.7, ClipEvent::ball_leave}},
    {"layup", 0.9, ClipTiming::Event{0.55, ClipEvent::ball_leave}},
    {"Pass", 0.6, ClipTiming::Event{0.26, ClipEvent::ball_leave}},
    {"Rebound", 0.9},
    {"Run", 0.56, {}, true},
    {"Screen", 1.2},
    {"Skill", 0.66, {}, false, false},
    {"Skill2", 0.66, {}, false, false},
    {"stand", 2.4, {}, true},
    {"StandDribble", 0.5, {}, true},
    {"Steal", 0.7},
}};

// In the order of ClipEvent.
constexpr std::array<std::string_view, 10> eventNames{"ball_leave", "ball_get", "teleport", "move_fwd",
    "move_bwd", "move_stop", "stand_jump", "skill_shoot", "jump_dunk", "hold_pos"};

constexpr std::array digits{2, 3, 5};

const Usual& usualOf(Clip clip)
{
    return usual[std::size_t(clip)];
}

ClipTiming timingOf(const SkeletonClip& clip)
{
    ClipTiming timing{clip.length, {}};
    for (const SkeletonClip::Event& event : clip.events) {
        const auto known = std::ranges::find(eventNames, event.name);
        if (known != eventNames.end())
            timing.events.push_back({event.time, static_cast<ClipEvent>(known - eventNames.begin())});
    }
    return timing;
}

}

// The limits are the ones that the figures were drawn for, a little off 22.5 and 67.5 degrees.
Sector sectorOf(Vec2 direction)
{
    const auto [x, y] = direction;
    constexpr double flat = 0.414, steep = 2.41;
    // Sectors run from 1 at +y through 5 at +x and 9 at -y to 13 at -x; no direction at all counts
    // as +x. For (1, 0.5) r is 0.5, which gives 4 - 1 = 3; for (1, -0.5) it is 5 + 1 = 6.
    if (x == 0)
        return y == 0 ? 5 : y > 0 ? 1 : 9;
    if (y == 0)
        return x > 0 ? 5 : 13;
    const double r = y / x;
    if (r > 0) {
        const Sector first = x > 0 ? 4 : 12;
        return r < flat ? first : r < 1 ? first - 1 : r < steep ? first - 2 : first - 3;
    }
    const Sector first = x > 0 ? 5 : 13;
    return r > -flat ? first : r > -1 ? first + 1 : r > -steep ? first + 2 : first + 3;
}

Facing facingOf(Sector sector)
{
    constexpr std::array map{2, 2, 2, 3, 3, 3, 3, 5, -5, -3, -3, -3, -3, -2, -2, -2};
    // Sectors count from 1, and `at` throws for one outside 1 to 16. The sign becomes the second
    // member: sector 11 reads -3 and gives 3 and true.
    const int drawn = map.at(std::size_t(sector) - 1);
    return {std::abs(drawn), drawn < 0};
}

bool loops(Clip clip)
{
    return usualOf(clip).loops;
}

std::string clipName(Clip clip, int digit)
{
    const Usual& known = usualOf(clip);
    return std::string(known.name) + (known.directed ? std::to_string(digit) : "");
}

ClipTimings::ClipTimings()
{
    for (std::size_t clip = 0; clip < clipCount; ++clip)
        for (ClipTiming& timing : timings[clip]) {
            timing.length = usual[clip].length;
            if (usual[clip].event)
                timing.events = {*usual[clip].event};
        }
}

ClipTimings::ClipTimings(const SkeletonData& figure)
    : ClipTimings()
{
    for (std::size_t clip = 0; clip < clipCount; ++clip)
        for (std::size_t direction = 0; direction < digits.size(); ++direction) {
            // A clip that the figure lacks keeps the usual timing. One that it has replaces it
            // whole, so without known events of its own it has none.
            const auto found = figure.clips.find(clipName(static_cast<Clip>(clip), digits[direction]));
            if (found != figure.clips.end())
                timings[clip][direction] = timingOf(found->second);
        }
}

const ClipTiming& ClipTimings::at(Clip clip, int digit) const
{
    const auto direction = std::ranges::find(digits, digit) - digits.begin();
    return timings[std::size_t(clip)].at(std::size_t(direction));
}

void ClipRun::start(Clip next, int nextDigit, const ClipTimings& timings)
{
    clip = next;
    digit = nextDigit;
    timing = &timings.at(next, nextDigit);
    ++number;
    time = lastTime = passed = 0;
    ended = false;
    nextEvent = 0;
}

void ClipRun::advance(double seconds, const std::function<void(ClipEvent)>& tell)
{
    lastTime = time;
    if (!timing || !(seconds > 0))
        return;
    constexpr double tolerance = 1e-9; // of times that are sums of steps
    // A looping clip of no length would never use up `passed` and would go round for ever.
    const bool looping = loops(clip) && timing->length > tolerance;
    const int run = number;
    time += seconds;
    passed += seconds;
    // `tell` may start another clip; the number differs then, and the rest of this step isn't
    // given to the new one.
    while (run == number) {
        if (nextEvent < timing->events.size()) {
            // Events must be in the order of their time: the first that isn't due holds back those
            // after it, and the clip's end as well.
            if (timing->events[nextEvent].time > passed + tolerance)
                return;
            // nextEvent is raised before the call, so that the 0 of a clip started in it stands.
            tell(timing->events[nextEvent++].event);
        } else if (timing->length > passed + tolerance) {
            return;
        } else if (looping) {
            // With a length of 0.56, a step of 0.03 from 0.55 leaves 0.02 for the next round, so
            // no time is lost.
            passed -= timing->length;
            nextEvent = 0;
        } else {
            if (!ended) {
                ended = true;
                tell(ClipEvent::end);
            }
            return;
        }
    }
}

}
