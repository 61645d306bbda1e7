// How figures take poses, and how swarms fly.
#include "skeletons.h"

#include <cmath>

#include <gmock/gmock.h>

#include "core/json.h"

namespace {

Value compiled(const std::string& text)
{
    const std::vector<outline::Line> lines = outline::parse(text, "figure.skel");
    return *json::parse(skeletons::compile(lines.front()).front().bytes).value;
}

// A leg of two limbs, 50 long each, that hangs from hips at 0,100.
constexpr const char* leg = R"(
skeleton name=legs
  bone name=hips at=0,100
    bone name=thigh
      bone name=shin at=0,-50
        bone name=foot at=0,-50
  bone name=ball
)";

TEST(KitSkeletons, LimbsBendUntilTheyReach)
{
    const Value bones = compiled(std::string(leg) + R"(
  pose step hips.at=0,-20 foot.to=30,10
  clip name=walk
    0 step
)")["clips"]["walk"]["bones"];
    const double thigh = bones["thigh"]["rotate"].at(1).at(2).number() * M_PI / 180;
    const double shin = thigh + bones["shin"]["rotate"].at(1).at(2).number() * M_PI / 180;
    EXPECT_NEAR(50 * std::sin(thigh) + 50 * std::sin(shin), 30, 0.1);
    EXPECT_NEAR(80 - 50 * std::cos(thigh) - 50 * std::cos(shin), 10, 0.1);
    EXPECT_GT(thigh, shin); // the knee points to the right
}

TEST(KitSkeletons, WhatLiesInAMovingHandFollowsIt)
{
    const Value clip = compiled(std::string(leg) + R"(
  pose down thigh=0,0 ball.in=foot
  pose up thigh=90,90 ball.in=foot
  clip name=kick
    0 down
    1 up event=ball_leave
)")["clips"]["kick"];
    const Value way = clip["bones"]["ball"]["move"];
    ASSERT_GT(way.size(), 10u);
    for (const Value& key : way) // on a circle around the hips
        EXPECT_NEAR(std::hypot(key.at(2).number(), key.at(3).number() - 100), 100, 0.1);
    EXPECT_EQ(json::write(clip["events"]), "[[1,\"ball_leave\"]]");
}

constexpr const char* snow = R"(
skeleton name=snow
  swarm name=flakes shows=flake count=12
  clip name=fall 2
    flakes fly )";

TEST(KitSkeletons, ASwarmGoesRoundWithoutASeam)
{
    const Value clip = compiled(std::string(snow) + "0:2 life=1.5 from=50,0 go=0,-100")["clips"]["fall"];
    int crossing = 0;
    for (int flake = 1; flake <= 12; ++flake) {
        const std::string name = "flakes/" + std::to_string(flake);
        const Value way = clip["bones"][name]["move"], light = clip["slots"][name]["colour"];
        double before = -1;
        for (const Value& key : way) {
            EXPECT_GE(key.at(1).number(), before);
            before = key.at(1).number();
        }
        if (way.at(1).at(1).number() > 0)
            continue; // it lands before the end
        ++crossing;
        EXPECT_EQ(before, 2);
        EXPECT_EQ(way.at(1).at(3), way.at(way.size()).at(3)) << name;
        EXPECT_EQ(light.at(1).at(2), light.at(light.size()).at(2)) << name;
    }
    EXPECT_GT(crossing, 4);
}

TEST(KitSkeletons, ASwarmThatFliesOnceIsGoneAtTheEnd)
{
    const Value clip = compiled(std::string(snow) + "0:0.5 life=9 out=80")["clips"]["fall"];
    for (const Value& slot : clip["slots"]) {
        const Value last = slot["colour"].at(slot["colour"].size());
        EXPECT_LE(last.at(1).number(), 2);
        EXPECT_EQ(last.at(2).text(), "#ffffff00");
    }
}

}
