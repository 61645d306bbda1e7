// Reminders on the phone: lunch and dinner, and the first evening's.
#include "foundation/settings/notification_push_manager.h"

#include "foundation/data/global_data.h"
#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using namespace NotificationPushManager;

constexpr std::string_view pushService = "com/maker/korvan/push_service";

// Schedules are remembered outside the fixture, so both constructor and destructor reset them. The
// tests hold the clock, register, and read from the recorded bridge calls what the phone was asked
// for.
class ReminderTest : public GameTest {
protected:
    ReminderTest()
    {
        global_data::load();
        reset();
        // The last two parts are seconds of the day: lunch from 12:00 to 14:00 and dinner from
        // 18:00 to 20:00. The second row has an empty part in front of its times, which must not
        // shift them.
        global_data::reward_task["1501"].set("Receive", "1,43200,50400");
        global_data::reward_task["1502"].set("Receive", "2,,64800,72000");
        bridge::record(true);
    }
    ~ReminderTest() override
    {
        reset();
        clocks::setDeviceZone({});
    }

    static void setTime(int month, int day, int hour)
    {
        clocks::hold(double(clocks::seconds({2015, month, day, hour, 0, 0}, clocks::Zone::server)));
    }

    // Delays and ids.
    static std::vector<std::pair<int, int>> scheduled()
    {
        std::vector<std::pair<int, int>> all;
        for (const bridge::Call& call : bridge::calls())
            if (call.className == pushService)
                all.emplace_back(call.arguments.at(1).integer(), call.arguments.at(4).integer());
        // Recording starts anew, so the next reading gives just the calls made after this one.
        bridge::record(true);
        return all;
    }
};

using Pair = std::pair<int, int>;

}

TEST_F(ReminderTest, MealsOfTodayAndTomorrowAreScheduledOnce)
{
    setTime(12, 31, 11);
    // No answer is set yet, so the bridge call fails. Failed reminders aren't remembered as
    // scheduled, and the next attempt asks for all four again.
    registeNotification_ACTIONPOINT_GAIN(Platform::android); // fails
    EXPECT_EQ(scheduled().size(), 4U);
    bridge::answer(pushService, "scheduleLocalNotification", Value());
    registeNotification_ACTIONPOINT_GAIN(Platform::android);
    // It is 11:00, so lunch is 3600 seconds away, dinner 25200, and tomorrow's meals 86400 more.
    // An id is 11 or 12 for the meal, then month and day: 111231 is lunch on 31 December and
    // 110101 the one after New Year.
    EXPECT_THAT(scheduled(),
        ElementsAre(Pair{3600, 111231}, Pair{25200, 121231}, Pair{90000, 110101}, Pair{111600, 120101}));
    registeNotification_ACTIONPOINT_GAIN(Platform::android);
    EXPECT_THAT(scheduled(), IsEmpty());
    reset();
    // Lunch would now have a delay of 0 and is left out, which leaves three reminders.
    setTime(12, 31, 12); // the window has just opened
    registeNotification_ACTIONPOINT_GAIN(Platform::android);
    EXPECT_THAT(scheduled(), ElementsAre(Pair{21600, 121231}, Pair{86400, 110101}, Pair{108000, 120101}));
}

TEST_F(ReminderTest, PhonesThatRepeatNeedEachMealOnce)
{
    // Apple's devices are asked through another class with named arguments. Every request must ask
    // for repetition, whether or not the phone supports it.
    const auto wishes = [] {
        std::vector<int> delays;
        for (const bridge::Call& call : bridge::calls())
            if (call.method == "scheduleLocalNotification") {
                EXPECT_TRUE(call.arguments["notify_repeat"].truth());
                delays.push_back(call.arguments["notify_sec"].integer());
            }
        bridge::record(true);
        return delays;
    };
    bridge::answer("AppController", "scheduleLocalNotification", true);
    setTime(6, 1, 13);
    registeNotification_ACTIONPOINT_GAIN(Platform::iphone);
    // From 13:00 it is 5 hours to dinner, 23 to tomorrow's lunch and 29 to tomorrow's dinner.
    EXPECT_THAT(wishes(), ElementsAre(18000, 82800, 104400));
    reset();
    // Once the phone repeats reminders by itself, today's dinner covers tomorrow's as well, and
    // the third request is dropped.
    bridge::answer("AppController", "isLoopLocalNotificationSupport", true);
    registeNotification_ACTIONPOINT_GAIN(Platform::ipad);
    EXPECT_THAT(wishes(), ElementsAre(18000, 82800));
    // There is no reset before the new day, so both meals still count as scheduled and repeating.
    setTime(6, 2, 9);
    registeNotification_ACTIONPOINT_GAIN(Platform::ipad);
    EXPECT_THAT(wishes(), IsEmpty());
}

TEST_F(ReminderTest, TheFirstEveningRemindsOfTheNextDay)
{
    clocks::setDeviceZone(8);
    bridge::answer(pushService, "scheduleLocalNotification", Value());
    // Keeps a user whose account was made at 1:00 on that day in June, in the server's zone.
    const auto createdOn = [](int day) {
        const auto time = clocks::seconds({2015, 6, day, 1, 0, 0}, clocks::Zone::server);
        SceneManager::keepData("UserInfoRes", {{"user_info", {{"create_time", time}}}});
    };
    setTime(6, 2, 20);
    // The account is a day old on 2 June, so its first evening has passed and nothing is
    // scheduled.
    createdOn(1);
    registeNotification_DANVEL_GAIN(Platform::android);
    EXPECT_THAT(scheduled(), IsEmpty());
    createdOn(2);
    registeNotification_DANVEL_GAIN(Platform::android);
    registeNotification_DANVEL_GAIN(Platform::android);
    // Two calls give one reminder, an hour after 20:00. Its id is 20 followed by month and day,
    // 0602.
    EXPECT_THAT(scheduled(), ElementsAre(Pair{3600, 200602}));
}
