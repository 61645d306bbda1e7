// The meals that a user is given by the day.
#include "server/support.h"

namespace {

struct TaskTest : WorldTest { };

}

TEST_F(TaskTest, AMealIsServedOnceAndOnlyInItsTime)
{
    const Value lunch{{"task_id", 1501}}, dinner{{"task_id", 1502}};
    const int points = user().count(id::actionPoints);
    EXPECT_EQ(ask("task.GetRewardTaskRewardReq", lunch)["task_info"]["status"], Value("TaskStatusClose"));
    EXPECT_EQ(user().count(id::actionPoints), points + table("reward_task")[1501]["HP"].integer());
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", lunch), int(Refusal::taskRewardIsTaken));
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", dinner), int(Refusal::notMealTime));
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", {{"task_id", 7}}), int(Refusal::noSuchTask));

    const Value tasks = ask("task.RewardTaskInfoReq")["reward_task_vec"];
    EXPECT_EQ(tasks.at(1)["status"], Value("TaskStatusClose"));
    EXPECT_EQ(tasks.at(2)["status"], Value("TaskStatusDoing"));
    world.clock.hold({2015, 6, 11, 12});
    EXPECT_EQ(refusal("task.GetRewardTaskRewardReq", lunch), 0) << "the next day";
}
