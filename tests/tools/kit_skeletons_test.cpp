// How players move, and how swarms fly.
#include "skeletons.h"

#include <cmath>

#include <gmock/gmock.h>

#include "core/json.h"

namespace {

// Parses the text as an outline and compiles its first line, the skeleton. The JSON is taken from
// the first file that this yields.
Value compiled(const std::string& text)
{
    const std::vector<outline::Line> lines = outline::parse(text, "figure.skel");
    return *json::parse(skeletons::compile(lines.front()).front().bytes).value;
}

// One move of three poses. The ball is held in both hands and leaves at 0.3, which the checks on
// slots and events below rely on.
constexpr const char* moves = R"(
skeleton name=player
  stance name=stand hips=0,0,98 footL=0,-12,0 footR=0,12,0 handL=10,-30,95 handR=10,30,95
  stance name=hold from=stand handL=30,-8,110 handR=30,8,110 ball=both
  move name=Pass
    0 hold
    0.3 hold handR=52,8,124 event=ball_leave
    0.6 stand
)";

TEST(KitSkeletons, LimbsHangTogetherFromEverySide)
{
    const Value clips = compiled(moves)["clips"];
    // The one move becomes three clips, one for each side that the player is seen from; the number
    // behind the name tells them apart.
    ASSERT_EQ(clips.size(), 3u);
    for (const auto& [name, clip] : clips.fields()) {
        const Value upper = clip["bones"]["upper-armR"], lower = clip["bones"]["forearmR"];
        // A track's first key holds its time at 1, so the nth value stands at n + 1.
        const auto first = [](const Value& track, std::size_t n) { return track.at(1).at(n + 1).number(); };
        constexpr double length = 60;
        // The upper arm is 60 long. Its second scale shortens it as it points towards or away from
        // the viewer.
        const double way = first(upper["rotate"], 1) * M_PI / 180, seen = length * first(upper["scale"], 2);
        // At a rotation of 0 the arm hangs straight down, so its far end lies at x + sin and y -
        // cos of the seen length. The forearm has to begin there, or the elbow comes apart.
        EXPECT_NEAR(first(upper["move"], 1) + std::sin(way) * seen, first(lower["move"], 1), 0.2) << name;
        EXPECT_NEAR(first(upper["move"], 2) - std::cos(way) * seen, first(lower["move"], 2), 0.2) << name;
    }
}

TEST(KitSkeletons, TheBallIsHiddenByWhoLooksAwayAndGoneWhenItIsThrown)
{
    const Value clips = compiled(moves)["clips"];
    const auto shown = [&](const char* clip, const char* slot) {
        return json::write(clips[clip]["slots"][slot]["attachment"]);
    };
    // The ball has two slots, and just one of them shows it. Both are emptied at 0.333, shortly
    // after the event at 0.3.
    EXPECT_EQ(shown("Pass2", "behind/ball"), R"([[0,"ball"],[0.333,""]])");
    EXPECT_EQ(shown("Pass2", "ball"), R"([[0,""],[0.333,""]])");
    EXPECT_EQ(shown("Pass5", "ball"), R"([[0,"ball"],[0.333,""]])");
    EXPECT_EQ(json::write(clips["Pass3"]["events"]), R"([[0.3,"ball_leave"]])");
}

// Ends in the middle of a line: each test adds when the twelve flakes fly and how. The clip lasts
// 2 seconds.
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
        // A first key later than 0 means that the flake isn't yet in the air when the clip begins,
        // so there is nothing to join.
        if (way.at(1).at(1).number() > 0)
            continue; // it lands before the end
        ++crossing;
        EXPECT_EQ(before, 2);
        // The flake is in the air as the clip starts over; height and colour must be equal at both
        // ends, or it would jump.
        EXPECT_EQ(way.at(1).at(3), way.at(way.size()).at(3)) << name;
        EXPECT_EQ(light.at(1).at(2), light.at(light.size()).at(2)) << name;
    }
    // Makes sure that the checks above were reached. With a life of 1.5 in 2 seconds, about 9 of
    // 12 would be in the air at once.
    EXPECT_GT(crossing, 4);
}

TEST(KitSkeletons, ASwarmThatFliesOnceIsGoneAtTheEnd)
{
    // A life of 9 is far longer than the clip, so each flake has to be cut short and be
    // transparent by its end at 2.
    const Value clip = compiled(std::string(snow) + "0:0.5 life=9 out=80")["clips"]["fall"];
    for (const Value& slot : clip["slots"]) {
        const Value last = slot["colour"].at(slot["colour"].size());
        EXPECT_LE(last.at(1).number(), 2);
        EXPECT_EQ(last.at(2).text(), "#ffffff00");
    }
}

}
