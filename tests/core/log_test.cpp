#include "core/log.h"

#include <gmock/gmock.h>

#include <stdexcept>

using testing::ElementsAre;

class Errors : public testing::Test {
protected:
    Errors()
    {
        errors::setHook([this](const std::string& what) { reported.push_back(what); });
    }
    ~Errors() override { errors::setHook({}); }

    std::vector<std::string> reported;
};

TEST_F(Errors, AreReportedOnceInARow)
{
    errors::report("a is broken");
    errors::report("a is broken");
    errors::report("b is broken");
    errors::report("a is broken");
    EXPECT_THAT(reported, ElementsAre("a is broken", "b is broken", "a is broken"));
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
