// A newcomer's first evening, as far as the tables decide it: he plays the league for as long as he has
// action points, and makes of his players what he can. He must neither win everything nor get stuck.
#include "server/robot/manager.h"
#include "server/support.h"

namespace {

constexpr int stagesInChapter = 8;

struct Evening {
    int club;
    unsigned luck;
};

class FirstEvening : public WorldTest, public testing::WithParamInterface<Evening> { };

}

TEST_P(FirstEvening, IsNeitherWonAtOnceNorStuck)
{
    account = "newcomer";
    world.clock.hold({2015, 6, 10, 19});
    world.chance.randomseed(GetParam().luck);
    server::Manager manager(world, account);
    manager.foundClub(GetParam().club);
    const auto stagesWon = [&] { return int(manager.stages().size()) - 1; };
    int matches = 0, untilChapter = 0, untilGuilds = 0;
    for (; user().count(id::actionPoints) >= 6; ++matches) {
        manager.lookAfterClub();
        manager.playLeague();
        if (untilChapter == 0 && stagesWon() >= stagesInChapter)
            untilChapter = matches + 1;
        if (untilGuilds == 0 && field("level") >= table("unlock")[1144]["level"].number())
            untilGuilds = matches + 1;
    }
    EXPECT_GT(untilChapter, 0);
    EXPECT_LE(untilChapter, 10);
    EXPECT_GT(untilGuilds, 0);
    EXPECT_LE(untilGuilds, 15);
    EXPECT_GE(stagesWon(), 3 * stagesInChapter);
    EXPECT_LT(stagesWon(), 5 * stagesInChapter) << "what is left for tomorrow?";
    EXPECT_GE(manager.players().size(), 10u);
    EXPECT_GE(manager.lessons, 3) << "a breakthrough takes four";
    EXPECT_LE(manager.mostLevelsAtOnce, 1) << "what a level opens is told when it is reached";
}

INSTANTIATE_TEST_SUITE_P(Clubs, FirstEvening,
    testing::Values(Evening{1, 1}, Evening{9, 2}, Evening{16, 3}, Evening{25, 4}, Evening{30, 5}),
    [](const auto& evening) { return std::to_string(evening.param.club); });
