// Which figure, heads and kit somebody gets, and how he performs alone.
#include "match/court/view/player_skeleton.h"

#include "core/clock.h"
#include "core/files.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/support.h"

using cPlayer::Record;
using testing::HasSubstr;

namespace {

class PlayerSkeletonTest : public GameTest {
protected:
    PlayerSkeletonTest()
    {
        global_data::load();
        // The kit depends on the date, so the clock stands still on a day without a special one.
        clocks::hold(1700000000); // in November
    }
    void TearDown() override
    {
        // The held clock must not reach the next test.
        clocks::release();
        GameTest::TearDown();
    }

    // The atlas that was put together for the latest figure.
    static std::string written() { return files::read("tmp.atlas").value_or("nothing"); }
    // In the order in which they stand there.
    static std::vector<std::string> pages()
    {
        std::vector<std::string> images;
        // The lines are views into this string, so it has to live as long as the loop.
        const std::string atlas = written();
        for (const std::string_view line : text::split(std::string_view(atlas), "\n"))
            if (line.ends_with(".png"))
                images.emplace_back(line);
        return images;
    }
};

constexpr int unknownHead = 100999; // no picture has this number

}

TEST_F(PlayerSkeletonTest, HisHeadsAndKitStandBeforeTheUsualFigure)
{
    global_data::player_data[100002].set("skin", 3);
    cPlayer::createPlayerSkeleton({100002}, 0, 7, true);
    // The order is checked as well as the names: four head pictures, the kit with the number 7
    // that was asked for, and the usual figure last.
    EXPECT_THAT(pages(),
        testing::ElementsAre("all_player_heads/head2_5.png", "all_player_heads/head2_3.png",
            "all_player_heads/head2_2.png", "all_player_heads/head2_1.png",
            "all_player_bodys/zhuchang/7/body.png", "player007.png"));
    // The picture comes from head2_5.png, but the region has to be called head9_5 whoever the
    // player is.
    EXPECT_THAT(written(), HasSubstr("\nhead/head9_5\n"));
}

TEST_F(PlayerSkeletonTest, EveryPlayerOfTheTablesHasAHeadOfHisOwn)
{
    // The last three digits of the id choose the picture: 100002 needs head2_5.png.
    for (const auto& [id, row] : global_data::player_data.fields())
        EXPECT_TRUE(
            files::exists(text::format("all_player_heads/head%d_5.png", {Value(id).integer() % 1000})))
            << id;
}

TEST_F(PlayerSkeletonTest, WithoutAHeadOfHisOwnHeWearsTheFirstPlayers)
{
    // The id would lead to head999_5.png. As there is none, the pages begin with head1_5.png
    // instead.
    cPlayer::createPlayerSkeleton({unknownHead}, 0, 1, true);
    EXPECT_EQ(pages().front(), "all_player_heads/head1_5.png");
}

TEST_F(PlayerSkeletonTest, TheHostsWearTheHomeKit)
{
    struct Case {
        int team;
        bool home;
        std::string kit;
    };
    // Team 0 wears zhuchang when the last argument is true and team 1 when it is false. The other
    // two combinations give kechang.
    for (const Case& at :
        {Case{0, true, "zhuchang"}, {1, true, "kechang"}, {0, false, "kechang"}, {1, false, "zhuchang"}}) {
        cPlayer::createPlayerSkeleton({100002}, at.team, 3, at.home);
        EXPECT_THAT(written(), HasSubstr("all_player_bodys/" + at.kit + "/3/body.png")) << at.team << at.home;
    }
    // Noon in the device's own zone is the same day wherever the test runs. On that day the side
    // no longer matters: team 1 would otherwise wear kechang here.
    clocks::hold(double(clocks::seconds({2023, 12, 25, 12, 0, 0}, clocks::Zone::device)));
    cPlayer::createPlayerSkeleton({100002}, 1, 3, true);
    EXPECT_THAT(written(), HasSubstr("all_player_chrismas/3/body.png"));
}

TEST_F(PlayerSkeletonTest, GeneralsAndSoldiersComeAsTheyAre)
{
    // None of the three may have an atlas put together, which shows in written() falling back to
    // its default.
    for (const Record& record : {Record{110007, 500012}, Record{110007, 0}, Record{111003}})
        EXPECT_NE(cPlayer::createPlayerSkeleton(record, 0, 1, true), nullptr);
    EXPECT_EQ(written(), "nothing");
    EXPECT_THAT(log, testing::Contains("三国人物动画不存在，使用默认 040")); // for the skill 0
}

TEST_F(PlayerSkeletonTest, ATrainingEndsAndAnotherShowGoesOn)
{
    // Counted rather than flagged, so that a second callback would be noticed.
    int ended = 0;
    cPlayer::showPlayerTrainingAnimation(
        0, *scene, {480, 100}, {}, [&] { ++ended; }, 2);
    // The number 117 leads to kit 17 of kechang.
    cPlayer::showBBPlayerAnimation(100002, *scene, {200, 100}, 117);
    EXPECT_THAT(written(), HasSubstr("kechang/17/"));
    pass(8);
    EXPECT_EQ(ended, 1);
    // The training has taken its node out of the scene, and the other show still has its own.
    EXPECT_EQ(scene->children().size(), 1u);
}
