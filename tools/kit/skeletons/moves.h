// Moves of a figure in space: who writes them says where hips, hands and feet are, and arms and legs follow.
// The kit draws each move from three sides.
//
//   stance hold from=stand hips=0,0,92 handL=28,-12,112 handR=30,12,110 ball=both
//   move Pass
//     0 hold
//     0.26 push event=ball_leave
//     0.6 stand bend=4
//
// Lengths are centimetres of a player two metres tall, angles degrees. Three numbers are a place: ahead of
// him, to his right, and above the floor that he stands on.
//
//     hips=                 their middle
//     turn= twist=          of the hips to his left, and of the chest from there
//     bend= lean=           of the chest, ahead and to his right
//     head=                 how far he looks down
//     footL= footR=         PLACE or PLACE,HEEL: the sole, and how far the heel is up
//     handL= handR=         the wrists
//     elbowL= elbowR=       which way it points, from the shoulder
//     ball=L R both no      in whose hand it lies; or a PLACE
//
// `from` takes over another stance, `mirror` the same with left and right exchanged.
#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "outline.h"

class Moves {
public:
    struct Stance {
        std::array<double, 32> values{}; // moves.cpp says where each number stands
        enum class Ball { none, left, right, both, free } ball = Ball::none;
    };
    struct Key {
        double time;
        Stance stance;
    };

    void addStance(const outline::Line& line);

    struct Clip {
        std::string name, view; // "2", "3" or "5"
        Value data;             // as engine/sprites/skeleton.h describes it
    };
    // Run makes Run2, Run3 and Run5, for the three ways in which players are drawn. With view=5 it is one
    // clip, Run.
    std::vector<Clip> clips(const outline::Line& move) const;

private:
    Stance read(const std::vector<outline::Word>& words, std::size_t first) const;
    const Stance& find(const outline::Word& word) const;
    std::vector<Key> keysOf(const outline::Line& move, const Value& events) const;

    std::map<std::string, Stance, std::less<>> stances;
};
