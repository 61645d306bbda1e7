// What the players' animations mean to the match: how long a clip lasts and when the ball leaves the hand in
// it. The pictures are the view's business, which plays the same clips.
#pragma once

#include <array>
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "engine/pictures/geometry.h"
#include "engine/sprites/skeleton_data.h"

namespace court {

enum class Clip {
    block,
    box_out,
    catchBall,
    dribble,
    dunk,
    jumpShoot,
    layup,
    pass,
    rebound,
    run,
    screen,
    skill,
    skill2,
    stand,
    stand_dribble,
    steal,
};
inline constexpr std::size_t clipCount = 16;

enum class ClipEvent {
    ball_leave,
    ball_get,
    teleport,
    move_fwd,
    move_bwd,
    move_stop,
    stand_jump,
    skill_shoot,
    jump_dunk,
    hold_pos,
    end, // of a clip that plays once
};

// Which way somebody looks: one of 16 sectors, clockwise from the far side line; 5 is to the right.
using Sector = int;
Sector sectorOf(Vec2 direction);

// A clip is drawn three times: 2 faces away to the right, 3 to the right, 5 towards us. Mirrored, they serve
// the other half.
struct Facing {
    int digit = 3;
    bool mirrored = false;
    friend bool operator==(Facing, Facing) = default;
};
Facing facingOf(Sector sector);

bool loops(Clip clip);
std::string clipName(Clip clip, int digit); // as skeletons call it: "Run3", but "Skill"

struct ClipTiming {
    struct Event {
        double time;
        ClipEvent event;
    };
    double length = 0;
    std::vector<Event> events;
};

class ClipTimings {
public:
    ClipTimings();                                    // the usual ones, where nothing is drawn
    explicit ClipTimings(const SkeletonData& figure); // a clip that it lacks has its usual timing
    const ClipTiming& at(Clip clip, int digit) const;

private:
    std::array<std::array<ClipTiming, 3>, clipCount> timings;
};

// A clip under way.
struct ClipRun {
    Clip clip = Clip::stand;
    int digit = 3;
    int number = 0;      // counts the clips that he has begun
    double time = 0;     // since this one began; it grows on through the passes of a loop
    double lastTime = 0; // before the latest step
    bool ended = false;

    void start(Clip next, int nextDigit, const ClipTimings& timings);
    // Tells of the events that it passes. When the listener starts another clip, the rest lapses.
    void advance(double seconds, const std::function<void(ClipEvent)>& tell);

private:
    const ClipTiming* timing = nullptr;
    double passed = 0; // of this pass
    std::size_t nextEvent = 0;
};

}
