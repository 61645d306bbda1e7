// Who plays on over the end of a month is told when the next events run.
#include <algorithm>
#include <chrono>
#include <functional>
#include <thread>

#include "core/clock.h"
#include "foundation/data/event_ids.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"
#include "protocol/actions/user.h"
#include "startup/services.h"

namespace {

// Opens the ring's page ten seconds before January ends, so that a test can let the month change
// while the page is shown.
struct MonthsEnd : InTownTest {
    MonthsEnd()
    {
        (*server.world())["activity"].set("activity_list", Value::list({event_ids::ring}));
        server.world()->clock.hold({2027, 1, 31, 23, 59, 50});
        Actions::ServerTimeReq();
        global_data::state.fields[global_data::DATA::limit_time] = server::datedEvents(*server.world());
        enter(); // this day, too, is a new one
        alert(); // that the carnival has ended
        services::settings() = server.web().clientSettings();
        eventWindows::openActivities();
        pass(0.3);
    }
    void TearDown() override
    {
        // The settings are global; without this the next test would begin with those of this
        // test's server.
        services::settings() = {};
        InTownTest::TearDown();
    }

    // 20 seconds lead from 23:59:50 to 00:00:10 on the 1st of February, on both clocks. Earlier
    // web requests are dropped first.
    void passMidnight()
    {
        server.web().requests();
        server.world()->clock.advance(20);
        clocks::advance(20);
    }
    // What is fetched takes real time.
    static bool happens(const std::function<bool()>& what, int frames = 150)
    {
        // 150 frames of at least 15 ms wait 2.25 seconds or more before giving up.
        for (int frame = 0; frame < frames; ++frame) {
            if (what())
                return true;
            stage::frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(15));
        }
        return false;
    }
    static std::string period() { return text("Activitie_Ring/Label_01"); }
};

}

TEST_F(MonthsEnd, TheOpenPageTellsTheNewDates)
{
    EXPECT_EQ(period(), "01月01日-01月29日(29天)");
    passMidnight();
    EXPECT_TRUE(happens([] { return period() == "02月01日-02月26日(26天)"; })) << period();
}

TEST_F(MonthsEnd, DatesThatAreNotThePublishersDontCount)
{
    // A signature of 64 times x doesn't fit the file it belongs to.
    server.web().next("/download/upload/plon/asset_check_1_0_0.sig", {.body = std::string(64, 'x')});
    passMidnight();
    // Waits until the new dates were really asked for; otherwise unchanged dates would prove
    // nothing.
    EXPECT_TRUE(happens([this] {
        return std::ranges::any_of(server.web().requests(),
            [](const std::string& path) { return path.find("limit_time") != std::string::npos; });
    }));
    // Wrong dates get 30 more frames, about half a second, to show up.
    EXPECT_FALSE(happens([] { return period() != "01月01日-01月29日(29天)"; }, 30)) << period();
}
