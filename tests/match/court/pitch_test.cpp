/*
 * Checks the geometry of the pitch and the set plays that are laid out on it. The flat pitch
 * reaches 752 to each end line and 400 to each side line; one group of tests projects its points
 * into the slanted picture and back, or asks whether a shot counts three. The other reads
 * formations from JSON, whose distances are parts of half the width, counted from an end line.
 */
#include "match/court/pitch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/json.h"
#include "foundation/device/game_config.h"
#include "support_court.h"

using testing::DoubleNear;

TEST(Pitch, NarrowsTowardsTheFarSideLine)
{
    struct Case {
        Vec2 point, seen;
        double scale;
    };
    for (const auto& [point, seen, scale] : std::initializer_list<Case>{
             {{0, 0}, {0, 0}, 898.0 / 1004},
             {{752, -400}, {502, -157}, 1},
             {{752, 400}, {396, 157}, 792.0 / 1004},
             {{-752, 400}, {-396, 157}, 792.0 / 1004},
         }) {
        // The picture is 1004 wide at the near side line and 792 at the far one. The middle lies
        // halfway, at 898, which gives its scale of 898 / 1004.
        const cPitch::Seen found = cPitch::pos2D23D_scale(point);
        EXPECT_THAT(found.at.x, DoubleNear(seen.x, 1e-9));
        EXPECT_THAT(found.at.y, DoubleNear(seen.y, 1e-9));
        EXPECT_THAT(found.scale, DoubleNear(scale, 1e-9));
        // The way back expects picture points counted from a corner, hence half the picture's size
        // is added.
        const cPitch::Seen back = cPitch::pos3D22D(found.at + Vec2{502, 157});
        EXPECT_THAT(vec::distance(back.at, point), DoubleNear(0, 1e-9));
    }
}

TEST(Pitch, CountsThreesByTheStraightLineInTheCorners)
{
    struct Case {
        Vec2 from;
        bool three;
    };
    // In front of the goal the line runs between x = 286 and 288. At x = 600 the distance to the
    // side decides: 350 is inside, 360 outside.
    for (const auto& [from, three] : std::initializer_list<Case>{{{600, 360}, true}, {{600, -350}, false},
             {{286, 0}, true}, {{288, 0}, false}, {{400, 300}, true}})
        EXPECT_EQ(cPitch::is3PointShoot(from, 1, vec::distance(from, cPitch::getGoalLogicPosition(1))), three)
            << from.x << ' ' << from.y;
}

TEST(Formations, LeadTheAttackersFromStepToStep)
{
    const court::Formations formations = packagedPlays();
    const court::Play& play = formations.play(101);
    ASSERT_EQ(play.steps.size(), 2u);
    EXPECT_EQ(play.steps[0].holder, game_config::ID_PG);
    EXPECT_EQ(play.steps[1].holder, game_config::ID_C);
    EXPECT_TRUE(play.isKeyPlayer(game_config::ID_C));
    EXPECT_FALSE(play.isKeyPlayer(game_config::ID_SF));
    // The document begins with the power forward; 0.29 half widths in from the right end line.
    EXPECT_EQ(play.at(1).spots[game_config::ID_C].at, (Vec2{752 - 0.29 * 400, -0.31 * 400}));
    // A step beyond the last keeps the last one's places.
    EXPECT_EQ(play.at(3).spots[game_config::ID_C].at, play.at(1).spots[game_config::ID_C].at);
}

TEST(Formations, ReadWhateverADocumentHolds)
{
    const auto document = json::parse(R"({
        "def": {"pos": [[[-0.4, 0.5]]]},
        "2": {"pos": [[], [[0.5, 0], [0, 0], [0.4, 0.2, 3], [0.4, -0.2, 9], [1, 1], [0.4, 0]]]},
        "7": {"pos": [[]]}})")
                              .value.value();
    const court::Formations formations(std::vector<Value>{document});
    const court::Play& play = formations.play(102);
    EXPECT_EQ(play.steps[0].spots[game_config::ID_C].at.x, 752); // 0 is on the right end line
    EXPECT_EQ(play.steps[0].spots[game_config::ID_SF].screens, 3);
    EXPECT_EQ(play.steps[0].spots[game_config::ID_SG].screens, 0); // there is no ninth opponent
    EXPECT_EQ(play.steps[0].holder, game_config::ID_PF) << "of equally near ones the first counts";
    // Negative values count from the left end line: -752 + 0.4 * 400 = -592.
    EXPECT_EQ(formations.defence(102)[game_config::ID_PF].at, (Vec2{-592, 200}));
    // Even 107, which the document has with an empty step, gets the very same play as 102.
    for (const int unknown : {0, 107, 103, 999, -5})
        EXPECT_EQ(&formations.play(unknown), &play) << unknown;
}
