// Many small things that fly at once: sparks, confetti, snow, bubbles.
//
//   swarm sparks shows=spark,star count=14 at=0,20
//
// and in a clip, when the first and the last of them set out:
//
//   sparks fly 0.2:0.5 life=0.8 from=40,10 out=160 size=1,0.3
//
// When they set out until the clip's end, they go on at its start, so that loops have no seam.
#pragma once

#include "core/value.h"
#include "outline.h"

namespace swarm {

// The slots "sparks/1", "sparks/2" and so on, in a bone of the swarm's name. A # in `shows` stands for their
// number.
outline::Line members(const outline::Line& swarm);

struct Tracks {
    Value bone, slot; // of one member
};
// from=x,y      how far around the middle they set out; round=r sends them out on a circle instead
// go=x,y        how far they get; stray=x,y by how much that differs
// out=r         away from the middle, ever slower; below 0 into it, ever faster
// fall=h sway=w what pulls them down, and swings them
// size=a,b turn=degrees bright=percent; aim: each points to where it flies; seed=n for others
Tracks flight(const outline::Line& line, std::size_t member, std::size_t count, double clipLength);

}
