// The meals that a user is given by the day, missions and achievements.
#include "core/text.h"
#include "server/edition.h"
#include "server/support.h"

namespace {

using testing::ElementsAre;

// Checks the rewards a user can claim: meals at fixed hours, missions that start afresh each day,
// main missions that pay once for ever, and achievements with several stages. Progress comes about
// in two ways: daily missions count what he does, while main missions and achievements look at
// what he has at the moment. So the tests either send the requests that count or write to the
// stored user, and then claim. A claim is refused both before the goal is reached and after the
// reward has been taken.
struct TaskTest : WorldTest {
    // Asks the server anew each time, so the result shows the present state. Daily missions are
    // searched first, then the main ones; if neither list has the id, the result counts as false,
    // which the tests use to see that a mission is gone.
    Value mission(int id)
    {
        const Value all = ask("task.TaskInfoReq");
        const Value found = server::find(all["daily_task_vec"], "task_id", id);
        return found ? found : server::find(all["main_task_vec"], "task_id", id);
    }
    Value achievement(int id)
    {
        return server::find(ask("task.AchievementInfoReq")["achievement_vec"], "task_id", id);
    }
};

// Edition comes before TaskTest so that it is constructed first and the world is built for that
// edition.
struct ReviewTaskTest : Edition, TaskTest {
    ReviewTaskTest()
        : Edition(game_config::review)
    {
    }
};

}

// It has neither the league's shop nor trials.
TEST_F(ReviewTaskTest, ThisEditionHasPlacesForAllThatItAsksFor)
{
    constexpr int buyInShop = 1017, shop = 16, trials = 19; // a mission, and where tasks lead to
    // The neighbouring mission has to be there, which shows that the next line fails to find one
    // for its own sake and not because the list is empty.
    EXPECT_TRUE(mission(buyInShop - 1));
    EXPECT_FALSE(mission(buyInShop));
    int points = 0;
    for (const Value& task : table("vitality")) {
        EXPECT_TRUE(task["goto"] != Value(shop) && task["goto"] != Value(trials)) << task["details"].text();
        // The field can hold several numbers parted by commas, and the points come first: "20,3"
        // would count 20.
        points += Value(text::split(task["item_num"].text(), ",").front()).integer();
    }
    for (const Value& box : table("vitality_shop"))
        EXPECT_LE(box["total_price"].integer(), points);
}

TEST_F(TaskTest, AMealIsServedOnceAndOnlyInItsTime)
{
    const Value lunch{{"task_id", 1501}}, dinner{{"task_id", 1502}};
    const int points = user().count(id::actionPoints);
    // The fixture's clock stands at 12 o'clock, in time for lunch but not for dinner.
    EXPECT_EQ(ask("task.GetRewardTaskRewardReq", lunch)["task_info"]["status"], Value("TaskStatusClose"));
    EXPECT_EQ(user().count(id::actionPoints), points + table("reward_task")[1501]["HP"].integer());
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", lunch), int(Refusal::taskRewardIsTaken));
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", dinner), int(Refusal::notMealTime));
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", {{"task_id", 7}}), int(Refusal::noSuchTask));

    const Value tasks = ask("task.RewardTaskInfoReq")["reward_task_vec"];
    EXPECT_EQ(tasks.at(1)["status"], Value("TaskStatusClose"));
    // Dinner is still open: the refused attempt above hasn't used it up.
    EXPECT_EQ(tasks.at(2)["status"], Value("TaskStatusDoing"));
    world.clock.hold({2015, 6, 11, 12});
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", lunch), 0) << "the next day";
}

TEST_F(TaskTest, MissionsOfTheDayAreCountedAndPaidOnce)
{
    const Value buyGold{{"type", "kBuyCoin"}, {"poker", false}}, mine{{"task_id", 1013}};
    EXPECT_EQ(refusal("task.GetDailyTaskRewardReq", mine), int(Refusal::taskIsNotDone));
    EXPECT_EQ(refusal("task.GetDailyTaskRewardReq", {{"task_id", 1}}), int(Refusal::noSuchTask));
    // Empties the queue, so that the next check sees only what the purchase pushes.
    pushed();
    ask("user.BuyUserAttrReq", buyGold);
    EXPECT_THAT(pushed(), ElementsAre(R"(1 notify.GameInfoNotify {"new_task_finish":1})"));
    // A second purchase goes beyond the goal of one. It neither announces the mission again nor
    // lifts its value above 1.
    ask("user.BuyUserAttrReq", buyGold);
    EXPECT_THAT(pushed(), ElementsAre()) << "it was finished before";
    EXPECT_EQ(mission(1013)["cur_idx"], Value(1));
    EXPECT_EQ(mission(1013)["value"], Value(1)) << "no more than it asks for";
    // Another daily mission, which buying gold doesn't move.
    EXPECT_EQ(mission(1014)["value"], Value(0));

    const int things = user().count(403004);
    EXPECT_EQ(ask("task.GetDailyTaskRewardReq", mine)["task_info"]["status"], Value("TaskStatusClose"));
    EXPECT_EQ(user().count(403004), things + 3);
    EXPECT_EQ(refusal("task.GetDailyTaskRewardReq", mine), int(Refusal::taskRewardIsTaken));
    // Once paid, a mission is no longer listed until the next day brings it back at 0.
    EXPECT_FALSE(mission(1013));
    world.clock.advance(86'400);
    EXPECT_EQ(mission(1013)["value"], Value(0)) << "a new day";
}

TEST_F(TaskTest, MainMissionsLookAtWhatHeHas)
{
    const Value mine{{"task_id", 10}};
    user().info().set("guild_id", 0);
    EXPECT_EQ(refusal("task.GetTaskRewardReq", mine), int(Refusal::taskIsNotDone));
    // Any guild will do; the mission looks at the stored id and not at the act of joining.
    user().info().set("guild_id", 7);
    const int gold = user().count(id::gold);
    ask("task.GetTaskRewardReq", mine);
    EXPECT_EQ(user().count(id::gold), gold + table("main_task")[10]["Gold"].integer());
    // A day later a daily mission would be open again, but this one stays paid.
    world.clock.advance(86'400);
    EXPECT_EQ(refusal("task.GetTaskRewardReq", mine), int(Refusal::taskRewardIsTaken)) << "for ever";
}

TEST_F(TaskTest, AchievementsArePaidStageByStage)
{
    const Value mine{{"task_id", 2001}};
    // Forgets all stages paid so far, so that the claims below start at the first one.
    user()["task"]["achievements_paid"].set("2001", 0);
    user().info().set("level", 16);
    // Level 16 reaches two stages. cur_idx counts the stages reached and cur_award_idx those paid,
    // so two claims succeed and the third is refused.
    EXPECT_EQ(achievement(2001)["cur_idx"], Value(2));
    const int gold = user().count(id::gold);
    EXPECT_EQ(ask("task.GetAchievementRewardReq", mine)["task_info"]["cur_award_idx"], Value(1));
    EXPECT_EQ(user().count(id::gold), gold + 10'000);
    ask("task.GetAchievementRewardReq", mine);
    EXPECT_EQ(refusal("task.GetAchievementRewardReq", mine), int(Refusal::achievementIsNotReached));

    // Compared with the count before, as he may have such players already.
    const int best = achievement(2012)["value"].integer();
    user().sign(100228); // his card shows an S, as others do
    EXPECT_EQ(achievement(2012)["value"], Value(best + 1));

    // Rank 7 is good enough for two stages, but it counts only once he has played.
    user()["pvp"].set("top_rank", 7);
    EXPECT_EQ(achievement(2041)["cur_idx"], Value(0)) << "he has only looked";
    user()["pvp"].set("has_played", true);
    EXPECT_EQ(achievement(2041)["cur_idx"], Value(2)) << "a lower rank is a better one";
    // 0 stands for having no rank. Taken as a number it would be better than 7, so it has to be
    // told apart.
    user()["pvp"].set("top_rank", 0);
    EXPECT_EQ(achievement(2041)["cur_idx"], Value(0));
}
