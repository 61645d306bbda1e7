// A match as it is seen: nothing jumps on the screen.
#include "match/court/view/court_view.h"

#include <cmath>

#include "core/random.h"
#include "engine/stage/audio.h"
#include "foundation/data/global_data.h"
#include "foundation/support.h"

namespace {

// Ten players of the game on each side, and a turn for each way in which one can end.
simulation::MatchReport sampleReport()
{
    simulation::MatchReport report;
    // Counts on across both teams, so that no id occurs twice: 100001 to 100010, then 100011 to
    // 100020.
    int id = 100001;
    for (auto& players : report.reportPlayers)
        for (int slot = 0; slot < 10; ++slot)
            players.push_back({id++, 100, 100, {}, {}});
    report.teamIds = {Value(1), Value(2)};
    report.attackTeamIndex = 1;
    using simulation::FailId;
    struct Ending {
        int worth, score;
        FailId fail;
    };
    constexpr std::array endings{Ending{2, 2, FailId::none},
        Ending{simulation::dunkScore, simulation::dunkScore, FailId::none},
        Ending{3, 0, FailId::defensiveRebound}, Ending{2, 0, FailId::steal}, Ending{2, 0, FailId::block}};
    for (int n = 0; n < 120; ++n) {
        // The five endings take turns, so each comes up within any five turns in a row.
        const Ending& ending = endings[std::size_t(n) % endings.size()];
        simulation::TurnRecord turn;
        turn.turnCnt = n + 1;
        turn.pos = 1;
        // Gives a hundreds digit from 1 to 6 and a remainder from 1 to 10. For n = 7 that is 200 +
        // 8 = 208, for n = 9 it is 400 + 10 = 410.
        turn.runoff = 100 * (n % 6 + 1) + n % 10 + 1;
        turn.expScore = ending.worth;
        turn.score = ending.score;
        turn.failId = ending.fail;
        turn.failRelPos = 1;
        report.turns.push_back(turn);
    }
    return report;
}

// The members are built in the order in which they are declared: the match needs the report and
// the view, and only the constructor's body can show the finished match in that view.
class CourtViewTest : public GameTest {
protected:
    CourtViewTest() { view.show(match, {}); }

    // Called while the match member is being built, before the constructor's body runs, so the
    // game's data has to be loaded here.
    static court::Tables tables()
    {
        global_data::load();
        return court::Tables::ofGame();
    }

    simulation::MatchReport report = sampleReport();
    court::CourtView& view = scene->make<court::CourtView>();
    court::Match match{{.report = report,
        .tables = tables(),
        .mode = court::MATCH_MODE::PVP,
        .view = &view,
        .clips = court::clipsOfFigure}};
};

// Searches depth first and returns the first node of the kind, or null. The node it starts from
// isn't considered itself.
template <class Kind> Kind* findBelow(const Node& node)
{
    for (const auto& child : node.children()) {
        if (auto* const found = dynamic_cast<Kind*>(child.get()))
            return found;
        if (Kind* const found = findBelow<Kind>(*child))
            return found;
    }
    return nullptr;
}

}

TEST_F(CourtViewTest, TheBallNeverJumps)
{
    // A fixed seed makes each run show the same match.
    chance::seed(3);
    match.start();
    const auto& ball = *findBelow<court::BallFigure>(view);
    // At 60 frames a second this allows the ball 1500 points a second.
    constexpr double seconds = 1.0 / 60, farthest = 25; // points in a frame
    Vec2 last = ball.seen();
    int held = 0, flying = 0;
    while (match.turn_cnt < 12) {
        match.update(seconds);
        view.follow(seconds);
        // Before the first turn the distance counts as 0, since the ball may still be put in its
        // place then.
        EXPECT_LT(match.turn_cnt > 0 ? vec::distance(ball.seen(), last) : 0, farthest)
            << "turn " << match.turn_cnt;
        last = ball.seen();
        ++(match.ball.owner ? held : flying);
        // Ends the test after 18000 frames, five minutes of play, if the turns stop coming.
        ASSERT_LT(held + flying, 60 * 300);
    }
    // Both counts must be substantial, or the limit would have been tried only on a carried ball
    // or only on a flying one.
    EXPECT_GT(held, 100);
    EXPECT_GT(flying, 100);
}

TEST_F(CourtViewTest, AStrategistsSkillIsSeenAndHeardToItsEnd)
{
    const std::size_t before = view.children().size();
    std::vector<std::string> heard;
    // The listener writes into a local list, so it is taken off again before that list goes. The
    // sound therefore has to start during the call itself.
    audio::setListener([&](std::string_view effect, bool) { heard.emplace_back(effect); });
    // Any value but 0 would do: the 0 expected at the end then proves that the callback ran.
    match.junshiSkillShowTime = 99;
    view.showJunshiSkill(514021, [&] { match.junshiSkillShowTime = 0; });
    audio::setListener({});
    EXPECT_THAT(heard, testing::ElementsAre("514021.wav"));
    EXPECT_EQ(view.children().size(), before + 1);
    // Stops as soon as the added node has removed itself, and after 150 frames at the latest.
    for (int frame = 0; frame < 5 * 30 && view.children().size() > before; ++frame)
        stage::frame();
    EXPECT_EQ(match.junshiSkillShowTime, 0);
    EXPECT_EQ(view.children().size(), before);
}

// They shine over everything, also over what the user opens meanwhile.
TEST_F(CourtViewTest, CamerasFlashOnlyWhileTheMatchGoesOn)
{
    view.flashLight();
    const auto isSeen = [&] {
        // No time passes, but the view gets the chance to adjust what is visible to the state of
        // the match.
        view.follow(0);
        return std::ranges::any_of(view.children(), [](const std::shared_ptr<Node>& child) {
            return dynamic_cast<const Skeleton*>(child.get()) && child->visible();
        });
    };
    EXPECT_TRUE(isSeen());
    match.pauseGame();
    EXPECT_FALSE(isSeen());
    match.resumeGame();
    EXPECT_TRUE(isSeen());
}
