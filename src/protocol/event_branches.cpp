// Events, check-in, quizzes, tasks, mail, notices, red dots and the guild.
#include "core/clock.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"
#include "protocol/dispatcher.h"

namespace dispatcher {

namespace {

using cUserData::user;

// Goes through the raw items, whatever their amounts, and offers each one in turn, unlike
// showAttachments, which stops at the last card.
void offerNewCards(const Reply& reply)
{
    for (const Value& reward : reply["items"])
        offerNewCard(reward["res_id"]);
}

// Meals are offered in two places, which both go by the kept list.
void takeMeal(const Reply& reply)
{
    // A task that isn't in the kept list changes nothing. The list isn't kept again afterwards, so
    // this relies on the cell being the list's own entry and not a copy.
    if (const Value meal = Global_Config::getTableCell(
            SceneManager::getKeepData("RewardTaskInfoRes"), "task_id", reply["task_info"]["task_id"]))
        meal.set("status", "TaskStatusClose");
}

void showAttachments(const Reply& reply)
{
    // The attachments name their fields item_id and item_num, while the two calls below read
    // res_id and res_val, hence the conversion. All amounts are shown here, whereas the receive
    // step in the same row counts only those above 0.
    const Value rewards = rewardList(reply["attach_list"], Amounts::all, {"item_id", "item_num"});
    offerLastNewCard(rewards);
    tips_layer::createGetCodeTips(rewards);
}

// They wait until the town takes them up, and are repeated from now on. The server's time may not be known
// yet.
void keepNotices(const Reply& reply)
{
    // The first notice finds nothing kept and starts a new list, which is why the list has to be
    // kept again below. Later ones are added at the end, so they stand in order of arrival.
    const Value kept = SceneManager::getKeepData("NewNoticeNotify"), waiting = kept ? kept : Value::list();
    // The time is on the monotonic clock, so it can only be compared with other readings of that
    // clock, not with a date.
    waiting.push({{"notice", reply["notice"]}, {"arrived", clocks::monotonic()}});
    SceneManager::keepData("NewNoticeNotify", waiting);
}

// --- the summary of what has changed in the town

// Some of the town's red dots are shown while a flag of their name is kept.
void showRedDot(std::string_view name, const Value& flag)
{
    // Kept before the screens are told, so that one which looks into the cache on hearing the
    // event finds the new flag. The same name serves as key and as event. As no keep step stands
    // in the row for it, the key must also be in the dispatcher's furtherKeys.
    SceneManager::keepData(name, flag);
    SceneManager::notifyUpdateUI(name, flag);
}

// One field of the summary and what to do with its value. take is a plain function pointer, so the
// lambdas in the table can't capture anything; they reach the user's data through user().
struct News {
    std::string_view field;
    void (*take)(const Value& value);
};
// The names are matched letter by letter against the reply's fields, so their spelling must stay
// as it is, "euqip_bag_full" included. A new field needs just a row of its own here.
constexpr News summary[]{
    {"new_level", [](const Value& level) { SceneManager::notifyUpdateUI("new_level_event", level); }},
    {"new_task_finish",
        [](const Value& count) {
            // The flag only says whether there are some, while the event carries the count: 3 sets
            // it and passes on 3, and 0 clears it and passes on 0, so the screens hear of both.
            user().task_flag = count.number() > 0;
            SceneManager::notifyUpdateUI("new_task_event", count);
        }},
    {"new_achievement_finish",
        [](const Value& count) {
            user().achievement_flag = count.number() > 0;
            SceneManager::notifyUpdateUI("new_Achievent_event", count);
        }},
    {"new_mail",
        [](const Value& flag) {
            user().mail_flag = flag.truth();
            SceneManager::notifyUpdateUI("new_mail_event", flag);
        }},
    {"next_free_draw_card_time", [](const Value& time) { user().draw_card_time = time.number(); }},
    {"euqip_bag_full", [](const Value& flag) { markFullStore(flag.truth()); }},
    {"drink_receive_time", [](const Value& time) { user().drink_recv_time = time.number(); }},
    {"sign_flag", [](const Value& flag) { showRedDot("signPoint", flag); }},
    {"activity_reward_flag", [](const Value& flag) { showRedDot("activitePoint", flag); }},
    {"open_server_gift", [](const Value& flag) { showRedDot("openActivitePoint", flag); }},
    {"diamond_shop", [](const Value& flag) { showRedDot("diamondShopPoint", flag); }},
    {"next_free_limit_card_time", [](const Value& time) { user().limit_card_time = time.number(); }},
};

// Runs through later, because it sends a request of its own and the one that is being answered has
// to return first.
void takeSummary(const Reply& reply)
{
    // If this request fails, the whole summary is dropped, flags and times alike, and what was
    // known before stays.
    if (!Actions::ServerTimeReq())
        return;
    for (const auto& [field, take] : summary) {
        // A field that is absent means no news rather than zero: without new_mail, mail_flag keeps
        // its value and no event goes out.
        if (reply.fields.has(field))
            take(reply[field]);
    }
}

}

// None of these rows has an outcome function, so a request that waits for one of them succeeds as
// soon as its message can be read.
Branches eventBranches()
{
    // The steps of a row run from left to right, so with receive before event the screens hear of
    // a reward after it has been counted. The key given to keep is what readers look up: keep()
    // stores "task.TaskInfoRes" as "TaskInfoRes", and keep(fullName) stores
    // "task.AchievementInfoRes" under its whole name, so changing one means changing its readers
    // too. A row with no steps, such as notify.SyncUserInfoRes, still makes the message a known
    // one, which is decoded and not logged as having nothing to do.
    return {
        {"activity.ActivityInfoRes", {keep()}},
        {"activity.GetConLoginAwardRes", {keep()}},
        {"activity.GetLevelAwardRes", {keep()}},
        {"activity.GetPayAwardRes", {keep()}},
        {"activity.BuyXmasItemRes", {keep(shortName, "item_list"), receive("item_list")}},
        {"activity.OptShopInfoRes", {keep(shortName, "data_list")}},
        {"activity.TotalPayRewardInfoRes", {keep(shortName, "acmlated_pay_info")}},
        {"activity.GetTotalPayRewardRes", {keep(shortName, "data_list"), receive("data_list")}},
        {"activity.BuyFoundationRes", {keep()}},
        {"activity.GetFoundationRewardRes", {keep(shortName, "fund_get_status")}},
        {"activity.GetSpringGiftRes", {keep(shortName, "award_status")}},
        {"activity.OptActivityInfoRes", {keep()}},
        {"activity.TakeOptActivityRewardRes", {keep(shortName, "data_list"), receive("data_list")}},
        {"activity.ContactSponsorRes", {keep()}},
        {"activity.LotteryCardInfoRes", {keep(fullName)}},
        {"activity.LotteryExchangeRes", {keep(fullName), receive("items")}},
        {"activity.LotteryFlopRes", {keep(fullName), receive("item_info", asItems)}},
        {"activity.LotteryRefreshRes", {keep(fullName)}},
        {"activity.LotteryShuffleRes", {keep(fullName)}},
        {"opt_open_server.OptOpenServerInfoRes", {keep()}},
        {"opt_open_server.BuySaleItemRes", {keep(), receive("data_list")}},
        {"opt_open_server.TakeRewardRes", {keep(), receive("data_list")}},

        {"xmasquiz.XmasQuizInfoRes", {keep()}},
        {"xmasquiz.QuizGetFreeTicketRes", {keep(shortName, "ticket_count")}},
        {"xmasquiz.ConfirmQuizRes", {keep(shortName, "ticket_count")}},
        {"xmasquiz.GetXmasQuizAwardRes", {keep(shortName, "items"), receive("items")}},
        {"newquiz.NewQuizInfoRes", {keep()}},
        {"newquiz.NewQuizConfirmRes", {keep()}},
        {"newquiz.NewQuizOddsRes", {keep()}},

        {"sign.SignInfoRes", {keep()}},
        {"sign.SignRes", {keep()}},
        {"sign.MoneySignInfoRes", {keep()}},
        {"sign.MoneySignRes", {keep()}},

        {"task.TaskInfoRes", {keep()}},
        {"task.GetTaskRewardRes", {receive("items"), event()}},
        {"task.GetDailyTaskRewardRes", {toast("items", Amounts::positive), receive("items"), event()}},
        {"task.GetRewardTaskRewardRes", {toast("items", Amounts::positive), takeMeal, event()}},
        {"task.GetAchievementRewardRes",
            {offerNewCards, toast("items", Amounts::positive), receive("items"), event()}},
        {"task.AchievementInfoRes", {keep(fullName)}},
        {"task.RewardTaskInfoRes", {keep(shortName, "reward_task_vec")}},
        {"task.GetNewserverRewardRes", {keep(), receive("items")}},

        {"mail.MailListRes", {keep(shortName, "mail_list"), whenAwaited(shopBalances())}},
        {"mail.MailInfoRes", {event()}},
        {"mail.GetMailAttachRes",
            {receive("attach_list", {"item_id", "item_num"}), event(), showAttachments}},

        {"notify.GetNoticeListRes", {keep(shortName, "notice_list")}},
        {"notify.NewNoticeNotify", {keepNotices}},
        {"notify.LoginNoticeRes", {keep(fullName, "change_team_flag")}},
        {"notify.SyncItemInfoRes", {keep(), [](const Reply&) { SceneManager::notifyUpdateUI(""); }}},
        {"notify.SyncUserInfoRes", {}},
        {"notify.GameInfoNotify", {later(takeSummary)}},

        {"association.CreateAssociationRes", {keep(fullName)}},
        {"association.GetAssociationRes", {keep(fullName)}},
        {"association.FindAssociationRes", {keep(fullName)}},
        {"association.GetApplyListMessageRes", {keep(fullName)}},
        {"association.RefuseJoinAssociationRes", {keep(fullName)}},
        {"association.AgreeJoinAssociationRes", {keep(fullName)}},
        {"association.SetAssociationPerRes", {keep(fullName)}},
        {"association.DeletePlayerRes", {keep(fullName)}},
        {"association.GetSponsorTimesRes", {keep(fullName)}},
        {"association.SponsorAssociationRes", {keep(fullName)}},
        {"association.GetSponsorBoxRes", {keep(fullName), receive("data_list")}},
        {"association.GetSponsorRankRes", {keep(fullName)}},
        {"association.GetAssociationLogRes", {keep(fullName)}},
        {"association.SetAssociationRes", {keep(fullName)}},
        {"association.GetLeaveMessageListRes", {keep(fullName)}},
        {"association.LeaveMessageRes", {keep(fullName)}},
    };
}

}
