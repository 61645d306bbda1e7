/*
 * Turns meal times from the reward table and the user's first day into reminders that the phone's
 * native side is asked to show. Each one gets an id and a delay in seconds, counted from the
 * server's time of day. Ids that the phone has accepted are remembered in memory, which keeps
 * repeated calls from scheduling a reminder twice.
 */
#include "foundation/settings/notification_push_manager.h"

#include <array>
#include <set>
#include <string>
#include <string_view>

#include "core/bridge.h"
#include "core/clock.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"

namespace {

using game_config::Platform;

constexpr double wholeDay = 86400; // seconds
constexpr double evening = 75600;  // 21:00

struct Reminder {
    std::string_view title, text; // only some phones show the title
    int family, kind;             // the beginning of its id
};

struct Meal {
    std::string_view task; // its row in `reward_task` tells when it begins
    Reminder reminder;
};
constexpr std::array meals{
    Meal{"1501", {"体力补充", "Duang! Duang! Duang! 午餐时间到！快来领取行动力啦！", 1, 1}},
    Meal{"1502", {"体力补充", "Duang! Duang! Duang! 晚餐时间到！快来领取行动力啦！", 1, 2}},
};
constexpr Reminder recruit{
    "招募丹维尔", "明天登录Korvan送豪礼，即刻招募2星S球星丹维尔！还有大量福利等你领取！", 2, 0};

std::set<std::string> scheduledIds; // for as long as the game runs

std::string idOf(const Reminder& reminder, int month, int day)
{
    // Lunch on 5 March gives "110305", and without a date "110000". The two-digit month and day
    // keep dates apart: 1 November and 11 January would otherwise both end in "111".
    return text::format("%d%d%02d%02d", {reminder.family, reminder.kind, month, day});
}

double secondOfDay(const clocks::Date& date)
{
    return date.hour * 3600 + date.minute * 60 + date.second;
}

// Such a phone shows a reminder every day: its id needs no date then.
bool phoneRepeats(Platform platform)
{
    if (!game_config::isApple(platform))
        return false;
    const bridge::Answer answer
        = bridge::call("AppController", "isLoopLocalNotificationSupport", Value::record());
    // A call that couldn't be made counts as no, and the ids then carry dates.
    return answer.made && answer.result.truth();
}

bool schedule(Platform platform, const Reminder& reminder, const std::string& id, double delay, bool repeated)
{
    // Android is given the id as a number, so ids must consist of digits alone.
    if (platform == Platform::android)
        return bridge::call("com/maker/korvan/push_service", "scheduleLocalNotification",
            Value::list({delay, reminder.title, reminder.text, Value(id).number()}))
            .made;
    const Value wish{{"notify_sec", delay}, {"notify_msg", reminder.text}};
    if (repeated)
        wish.set("notify_repeat", true);
    return bridge::call("AppController", "scheduleLocalNotification", wish).made;
}

// False when it was scheduled before, is too late or fails.
bool scheduleOnce(
    Platform platform, const Reminder& reminder, const std::string& id, double delay, bool repeated)
{
    // Scheduling stands last because it acts on the phone. The id is remembered only after that
    // has worked, so a later call can try a failed one again.
    if (scheduledIds.contains(id) || delay <= 0 || !schedule(platform, reminder, id, delay, repeated))
        return false;
    scheduledIds.insert(id);
    return true;
}

}

namespace NotificationPushManager {

void registeNotification_ACTIONPOINT_GAIN(Platform platform)
{
    for (const int days : {0, 1}) {
        const clocks::Date date = mylib::getServerTime(days * wholeDay);
        for (const auto& [task, reminder] : meals) {
            const auto window = mylib::split(global_data::reward_task[task]["Receive"].text(), ",");
            if (window.size() < 2)
                continue;
            // On a phone that repeats, both days share one id: tomorrow's round then adds a
            // reminder only if today's was too late or failed.
            const std::string id
                = phoneRepeats(platform) ? idOf(reminder, 0, 0) : idOf(reminder, date.month, date.day);
            // For a meal at 12:00 (43200) and a time of 10:00 (36000) this gives 7200 today and
            // 93600 tomorrow. At 13:00 today's is -3600 and is dropped, tomorrow's 82800.
            const double delay = Value(window[1]).number() - secondOfDay(date) + days * wholeDay;
            if (scheduleOnce(platform, reminder, id, delay, true))
                DEBUG_LOG("     注册 领体力推送成功 :%d , %s ", {delay, id});
        }
    }
}

void registeNotification_DANVEL_GAIN(Platform platform)
{
    const double created = kept::userInfo()["create_time"].number();
    const clocks::Date first = clocks::date(std::int64_t(created), clocks::Zone::device);
    const clocks::Date today = mylib::getServerTime();
    // The calendar day counts, not 24 hours: who joined at 23:50 gets nothing after midnight. From
    // 21:00 on the delay is no longer positive, and scheduleOnce refuses it.
    if (first.year == today.year && first.month == today.month && first.day == today.day)
        scheduleOnce(
            platform, recruit, idOf(recruit, today.month, today.day), evening - secondOfDay(today), false);
}

void reset()
{
    // Takes back nothing from the phone.
    scheduledIds.clear();
}

}
