// Requests about check-in, events, tasks and mail.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// Callable objects for the daily and seasonal extras: a call pairs its arguments by position with
// the field names of the object and sends them under its message name. The questions fetch what is
// open to the user, and their replies supply the ids and indexes that the plain requests then
// claim or buy with. The type of each object carries the rule for a lost reply: claims and
// purchases are Request and mustn't be sent again blindly, while questions may be. The Request
// objects are constants ready at compile time, whereas the questions are built by a constructor at
// run time, so static initialisers elsewhere shouldn't call them.
inline const UserQuestion SignInfoReq{"sign.SignInfoReq"};
inline constexpr Request SignReq{"sign.SignReq"};
inline const UserQuestion MoneySignInfoReq{"sign.MoneySignInfoReq"};
inline constexpr Request MoneySignReq{"sign.MoneySignReq", {"round"}};
inline const UserQuestion ActivityInfoReq{"activity.ActivityInfoReq"};
inline constexpr Request GetConLoginAwardReq{"activity.GetConLoginAwardReq", {"index"}};
inline constexpr Request GetLevelAwardReq{"activity.GetLevelAwardReq"};
inline constexpr Request BuyXmasItemReq{"activity.BuyXmasItemReq", {"index_id"}};
inline const UserQuestion OptShopInfoReq{"activity.OptShopInfoReq"};
inline const UserQuestion TotalPayRewardInfoReq{"activity.TotalPayRewardInfoReq", {"type"}};
// The type comes last here, though TotalPayRewardInfoReq takes it as its only argument.
// GetTotalPayRewardReq(5, 2, 1) sends id 5, round 2 and type 1.
inline constexpr Request GetTotalPayRewardReq{"activity.GetTotalPayRewardReq", {"id", "round", "type"}};
inline constexpr Request BuyFoundationReq{"activity.BuyFoundationReq"};
inline constexpr Request GetFoundationRewardReq{"activity.GetFoundationRewardReq", {"index"}};
inline constexpr Request GetSpringGiftReq{"activity.GetSpringGiftReq", {"index"}};
inline const UserQuestion OptActivityInfoReq{"activity.OptActivityInfoReq", {"activity_id"}};
inline constexpr Request TakeOptActivityRewardReq{
    "activity.TakeOptActivityRewardReq", {"activity_id", "item_id", "param_value"}};
inline constexpr Request ContactSponsorReq{"activity.ContactSponsorReq"};
inline const UserQuestion RewardTaskInfoReq{"task.RewardTaskInfoReq"};
// GetNewserverRewardReq, GetTaskRewardReq, GetDailyTaskRewardReq and GetAchievementRewardReq take
// a task_id too. The id doesn't tell them apart, so the caller has to choose the object that
// belongs to the list the task came from.
inline constexpr Request GetRewardTaskRewardReq{"task.GetRewardTaskRewardReq", {"task_id"}};
inline constexpr Request GetNewserverRewardReq{"task.GetNewserverRewardReq", {"task_id"}};
inline const UserQuestion OptOpenServerInfoReq{"opt_open_server.OptOpenServerInfoReq"};
inline constexpr Request TakeRewardReq{"opt_open_server.TakeRewardReq", {"day_index", "reward_type"}};
inline constexpr Request BuySaleItemReq{"opt_open_server.BuySaleItemReq", {"day_index"}};
inline const UserQuestion XmasQuizInfoReq{"xmasquiz.XmasQuizInfoReq"};
// The answers go as one list in one argument, because there is a single field to hold them.
inline constexpr Request ConfirmQuizReq{"xmasquiz.ConfirmQuizReq", {"quiz_list"}};
inline constexpr Request QuizGetFreeTicketReq{"xmasquiz.QuizGetFreeTicketReq"};
inline constexpr Request GetXmasQuizAwardReq{"xmasquiz.GetXmasQuizAwardReq"};
inline constexpr Request GetPayAwardReq{"activity.GetPayAwardReq"};
inline const UserQuestion LotteryCardInfoReq{"activity.LotteryCardInfoReq"};
inline constexpr Request LotteryRefreshReq{"activity.LotteryRefreshReq"};
inline constexpr Request LotteryShuffleReq{"activity.LotteryShuffleReq"};
inline constexpr Request LotteryFlopReq{"activity.LotteryFlopReq", {"index"}};
inline constexpr Request LotteryExchangeReq{"activity.LotteryExchangeReq", {"id"}};
inline const UserQuestion NewQuizInfoReq{"newquiz.NewQuizInfoReq"};
// Repeatable but no UserQuestion, so it may be sent twice without harm, yet it isn't among the
// questions the game asks again by itself.
inline const Repeatable NewQuizOddsReq{"newquiz.NewQuizOddsReq", {"quiz_id"}};
// Both counts are plain values, so swapping them compiles and files each under the other's name.
inline constexpr Request NewQuizConfirmReq{
    "newquiz.NewQuizConfirmReq", {"quiz_id", "left_count", "right_count"}};
inline const UserQuestion TaskInfoReq{"task.TaskInfoReq"};
inline constexpr Request GetTaskRewardReq{"task.GetTaskRewardReq", {"task_id"}};
inline constexpr Request GetDailyTaskRewardReq{"task.GetDailyTaskRewardReq", {"task_id"}};
inline const UserQuestion AchievementInfoReq{"task.AchievementInfoReq"};
inline constexpr Request GetAchievementRewardReq{"task.GetAchievementRewardReq", {"task_id"}};
inline const UserQuestion MailListReq{"mail.MailListReq"};
inline const Repeatable MailInfoReq{"mail.MailInfoReq", {"mail_id"}};
// Takes the same mail_id as MailInfoReq, but changes something: reading a mail can be retried,
// taking its attachment can't.
inline constexpr Request GetMailAttachReq{"mail.GetMailAttachReq", {"mail_id"}};

}
