/*
 * Checks how errors get from the code that meets them to the hook. errors::report passes a text on
 * unless it keeps coming, and the guards turn an exception into a report and a return value. The
 * fixture collects what the hook receives.
 */
#include "core/log.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "core/clock.h"

using testing::ElementsAre;

class Errors : public testing::Test {
protected:
    Errors()
    {
        errors::setHook([this](const std::string& what) { reported.push_back(what); });
    }
    // The hook holds a pointer to this object and must not outlive it.
    ~Errors() override { errors::setHook({}); }

    std::vector<std::string> reported;
};

TEST_F(Errors, ThatKeepComingAreReportedOnce)
{
    clocks::hold(0);
    for (int second = 0; second < 5; ++second) {
        errors::report("a is broken");
        errors::report("b is broken");
        clocks::advance(1);
    }
    EXPECT_THAT(reported, ElementsAre("a is broken", "b is broken"));
    // The last report was at second 4 and it is now 6. A gap of one second kept the error quiet, a
    // gap of two makes it new.
    clocks::advance(1);
    errors::report("a is broken");
    EXPECT_EQ(reported.size(), 3U) << "after a pause";
    // The clock stands still here, so it is the tap itself that lets the same text through again.
    for (int tap = 0; tap < 2; ++tap)
        errors::guardTap("button", [] { errors::report("a is broken"); });
    errors::report("a is broken");
    EXPECT_EQ(reported.size(), 5U) << "a player who tries again hears of it again";
    clocks::release();
}

TEST_F(Errors, GoNoFurtherThanTheGuard)
{
    EXPECT_TRUE(errors::guard("tap", [] {}));
    EXPECT_FALSE(errors::guard("tap", [] { throw std::runtime_error("no such mail"); }));
    EXPECT_FALSE(errors::guard("timer", [] { throw 5; }));
    EXPECT_THAT(reported, ElementsAre("tap: no such mail", "timer: unknown error"));
}

TEST_F(Errors, InTheHookItselfDontEndTheGame)
{
    errors::setHook([this](const std::string& what) {
        reported.push_back(what);
        throw std::runtime_error("the hook is broken");
    });
    EXPECT_FALSE(errors::guard("update", [] { throw std::runtime_error("first"); }));
    EXPECT_THAT(reported, ElementsAre("update: first"));
}
