// Where a match is played: the stands, the floor, both hoops, and people who cheer.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/sprites/skeleton.h"
#include "engine/sprites/sprite.h"
#include "match/court/view.h"

namespace court {

class Arena {
public:
    // The home club's, or one of the grounds of the Three-Kingdoms campaign.
    struct Place {
        int club = 1;
        int sanguoPitch = 0; // from 1; 0: it is the club's
    };
    Arena(Node& pitch, const Place& place);

    void step(double seconds); // of match time: it stands still with the match
    void playHoop(int hoop, HoopClip clip);
    void cheer(bool loud);

private:
    struct Hoop {
        std::shared_ptr<Skeleton> skeleton;
        std::shared_ptr<Skeleton>
            front;          // the ring's near half and the net, before the ball that falls through
        std::string ending; // of its clips: the right one has some of its own

        void play(const std::string& clip, bool loop) const;
    };

    void addGround(Node& pitch, const Place& place);
    Hoop makeHoop(Node& pitch, const std::string& name, int side, bool isClubs);

    std::array<Hoop, 2> hoops;
    std::shared_ptr<Skeleton> ground; // none when it stands still
    std::shared_ptr<Skeleton> crowd;
};

}
