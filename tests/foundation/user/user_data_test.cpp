// Action points that come back by themselves, and who is shown by which picture.
#include "foundation/icons/portraits.h"
#include "foundation/user/user_data.h"

#include "foundation/data/global_data.h"
#include "foundation/support.h"

namespace {

constexpr double day = 86400;

struct UserDataTest : GameTest {
    // The clock is held before the user's data is reset, so each test starts from the same second.
    // The values give a cap of 100 points and one point for every 360 seconds.
    UserDataTest()
    {
        clocks::hold(1'700'000'000);
        global_data::state.fields[global_data::DATA::initial] = Value{{"INIT_MOVE", {{"value", 100}}},
            {"MOVE_RESTORE_INTERVAL", {{"value", 360}}}, {"MOVE_RESTORE_POINT", {{"value", 1}}}};
        cUserData::reset();
    }

    void TearDown() override
    {
        // This state outlives a single test, so it is emptied and the clock released before the
        // next one starts.
        global_data::state = {};
        clocks::release();
        GameTest::TearDown();
    }

    // Moves the start of the waiting time back instead of moving a clock. Negative seconds put the
    // start into the future.
    static void letPass(double seconds)
    {
        cUserData::user().ap_start_time_client = cUserData::steadyNow() - seconds;
    }
};

}

TEST_F(UserDataTest, PointsComeBackUpToTheCap)
{
    const struct {
        double held, passed, back;
    } cases[]{{60, 1000, 2}, {99, day, 1}, {100, day, 0}, {130, day, 0}, {60, -1000, 0}};
    // 1000 seconds hold two whole intervals of 360, so two points come back. A day holds 240, but
    // 99 points lack only one to the cap. At 100 or above nothing comes back, and a start in the
    // future gives 0, not a negative number.
    for (const auto& [held, passed, back] : cases) {
        cUserData::setActionPoint(held);
        letPass(passed);
        clocks::hold(1'800'000'000); // somebody sets the device's clock
        EXPECT_EQ(cUserData::getAPRecoved(), back) << held << " after " << passed;
    }
}

TEST_F(UserDataTest, OnlyTheUsersOwnReplyMovesTheClock)
{
    letPass(1000);
    const double before = cUserData::user().ap_start_time_client;
    cUserData::setActionPoint(60);
    EXPECT_EQ(cUserData::user().ap_start_time_client, before);
    // Of the 1000 seconds passed, two whole intervals, 2 * 360 = 720, are used up. The other 280
    // go on counting towards the next point.
    cUserData::setActionPoint(60, true);
    EXPECT_EQ(cUserData::user().ap_start_time_client, before + 720);
}

TEST_F(UserDataTest, TheServersClockGoesOnHoweverTheDevicesIsSet)
{
    // With no server time yet, the device's clock, held at this value by the fixture, is used.
    EXPECT_EQ(cUserData::serverNow(), 1'700'000'000) << "until the server has told the time";
    cUserData::setServerTime(1'600'000'000);
    // Going one second at a time shows that no step is lost or counted twice. The jump of the
    // device's clock afterwards must leave the 100 seconds as they are.
    for (int second = 1; second <= 100; ++second) {
        clocks::advance(1);
        ASSERT_EQ(cUserData::serverNow(), 1'600'000'000 + second);
    }
    clocks::hold(1'800'000'000);
    EXPECT_EQ(cUserData::serverNow(), 1'600'000'100);
}

TEST_F(UserDataTest, RemembersThePointsBeforeAMatch)
{
    cUserData::setActionPoint(50);
    cUserData::user().action_point = 6;
    // The first read gives 50 - 6 = 44 and uses the 6 up, so the second gives 50 again. The order
    // of these reads matters.
    EXPECT_EQ(cUserData::getLastActionPoint(), 44);
    EXPECT_EQ(cUserData::getLastActionPoint(), 50);
    cUserData::setActionPoint(44);
    cUserData::setActionPoint(80);
    EXPECT_EQ(cUserData::getLastActionPoint(), 44);
}

TEST_F(UserDataTest, ShowsPlayersAndClubs)
{
    const struct {
        Value id;
        bool battle;
        std::string picture;
        bool frame;
    } cases[]{
        {"100012", false, "jrvhead_ip_100012.png", true},
        {7, true, "JRV-Battle-LOGO-7-ip.png", false},
        {7, false, "JRV-Newbie-LOGO-7-ip.png", false},
    };
    // The id may be text or a number. For 7 the battle flag chooses between two pictures, and
    // neither of them has a frame.
    for (const auto& [id, battle, picture, frame] : cases) {
        const auto shown = cUserData::getPortraitIconNameAndTextureType(id, battle);
        EXPECT_EQ(shown.picture, picture);
        EXPECT_EQ(shown.frame, frame);
    }
}
