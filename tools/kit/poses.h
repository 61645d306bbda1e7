// Clips that go from pose to pose: who writes them gives the direction of each limb, and the keys follow.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "outline.h"

struct FigureBone {
    std::string name;
    int parent = -1;
    double x = 0, y = 0, rotation = 0;
    bool limb = true; // false for those that only give a slot its place
};

class Poses {
public:
    // pose crouch from=stand lean=-9 armL=-48,38 hips.at=0,-30 ball.in=fistR
    // Directions are as the limb is seen, whatever it hangs from: 0 as drawn, then counter-clockwise. Further
    // ones are those of the limbs that hang from it. footL.to=-18,0 bends the two limbs above a foot so that
    // it gets there, the knee to the right, or with footL.to=-18,0,-1 to the left.
    void add(const outline::Line& line, const std::vector<FigureBone>& bones);

    // 0.3 crouch
    struct Step {
        double time;
        std::string pose;
        bool evenly;
        outline::Place place;
    };
    Value keys(const std::vector<Step>& steps, const std::vector<FigureBone>& bones) const; // by bone

private:
    struct Reach {
        double x, y, bend;
    };
    struct Stand { // of one bone
        std::optional<double> direction;
        std::optional<Reach> reach;
        std::optional<std::string> in; // the bone whose place it takes
        double x = 0, y = 0;
        bool moved = false;
        double scaleX = 1, scaleY = 1;
        bool scaled = false;
    };
    using Pose = std::map<std::string, Stand, std::less<>>;
    struct Spot {
        double x = 0, y = 0, rotation = 0;
    };

    const Pose& find(const Step& step) const;
    // What one word of a pose says, put into the pose.
    static void take(const outline::Word& word, Pose& pose, const std::vector<FigureBone>& bones);
    static void turn(
        const outline::Word& word, Pose& pose, const std::vector<FigureBone>& bones, std::size_t limb);
    static void bend(Pose& pose, const std::vector<FigureBone>& bones, std::size_t bone, const Reach& reach);
    static double ownRotation(const Pose& pose, const std::vector<FigureBone>& bones, std::size_t bone);
    static Spot placeBetween(const Pose& from, const Pose& to, double share,
        const std::vector<FigureBone>& bones, std::size_t bone);

    std::map<std::string, Pose, std::less<>> all;
};
