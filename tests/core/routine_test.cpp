// Long work that pauses: what goes in and out, one inside the other, and errors.
#include "core/routine.h"

#include <gmock/gmock.h>

#include <stdexcept>
#include <string>

#include "core/log.h"

using testing::ElementsAre;

namespace {

// Tells whether everything that a routine kept is freed, once.
struct Kept {
    explicit Kept(int& c)
        : count(&c)
    {
        ++*count;
    }
    Kept(const Kept& other)
        : count(other.count)
    {
        ++*count;
    }
    // Without assignment, copies and destructions are the only events to count. The number is that
    // of living copies: above 0 something is still held, below 0 something was freed twice.
    Kept& operator=(const Kept&) = delete;
    ~Kept() { --*count; }
    int* count;
};

// The unnamed parameter is copied into the coroutine's frame and lives as long as that does, which
// shows when the frame is freed.
Routine playTurns(int turns, Kept)
{
    for (int turn = 1; turn <= turns; ++turn) {
        const Value report{{"turn", turn}, {"name", "a turn with a long name"}};
        // The pause hands out the report, and the expression becomes whatever the next resume()
        // passes in. An answer that counts as false ends the turns early.
        const Value answer = co_yield report;
        if (!answer)
            break;
    }
}

Routine playMatch(Kept kept)
{
    co_yield "line-up of both teams, long enough for the heap";
    // Each pause of the inner routine becomes one of this routine, so a caller sees four: the
    // line-up, two turns and the end.
    co_await playTurns(2, kept);
    co_yield std::string("the end of the match, ") + "in pieces";
}

// Taken by value, as the frame outlives the caller's temporary.
Routine fail(std::string what)
{
    co_yield "before";
    throw std::runtime_error(what + " is missing");
}

}

class Routines : public testing::Test {
protected:
    Routines()
    {
        errors::setHook([this](const std::string& what) { reported.push_back(what); });
    }
    ~Routines() override { errors::setHook({}); }

    int kept = 0;
    std::vector<std::string> reported;
};

TEST_F(Routines, PausesOfInnerOnesPassOut)
{
    Routine match = playMatch(Kept(kept));
    // The run that reaches the end succeeds too but leaves no new value, hence the check of
    // finished().
    std::vector<std::string> out;
    // A report is no text, so text() falls back to its turn, while the other values are texts
    // themselves.
    while (match.resume(true) && !match.finished())
        out.push_back(match.value().text(match.value()["turn"].text()));
    EXPECT_THAT(out,
        ElementsAre(
            "line-up of both teams, long enough for the heap", "1", "2", "the end of the match, in pieces"));
    EXPECT_FALSE(match.resume(true));
    match = {};
    EXPECT_EQ(kept, 0);
    EXPECT_FALSE(Routine().resume());
}

TEST_F(Routines, AnswersReachTheInnermost)
{
    Routine match = playMatch(Kept(kept));
    match.resume();
    match.resume();
    EXPECT_EQ(match.value()["turn"], 1);
    // The answer goes to the yield inside playTurns. That loop breaks, and the same resume()
    // carries on in playMatch up to its last yield.
    match.resume(false);
    EXPECT_EQ(match.value(), "the end of the match, in pieces");
}

TEST_F(Routines, CanBeDroppedHalfWay)
{
    {
        Routine match = playMatch(Kept(kept));
        match.resume();
        // Now paused inside playTurns, so dropping the match has to free two frames.
        match.resume();
        EXPECT_GT(kept, 0);
    }
    EXPECT_EQ(kept, 0);
}

TEST_F(Routines, ErrorsAreReportedAndEndThem)
{
    Routine broken = fail("the court");
    EXPECT_TRUE(broken.resume());
    EXPECT_FALSE(broken.resume());
    EXPECT_FALSE(broken.resume());
    EXPECT_TRUE(broken.finished());
    EXPECT_THAT(reported, ElementsAre("routine: the court is missing"));
}

TEST_F(Routines, ErrorsOfInnerOnesCanBeCaughtOutside)
{
    Routine outer = Routine::of([]() -> Routine {
        // Declared outside because a coroutine may not pause inside a catch block; the text is
        // kept and yielded after it.
        std::string what;
        try {
            co_await fail("a picture");
        } catch (const std::exception& error) {
            what = error.what();
        }
        co_yield what;
    });
    outer.resume();
    outer.resume();
    EXPECT_EQ(outer.value(), "a picture is missing");
    EXPECT_TRUE(reported.empty());
}

TEST_F(Routines, KeepWhatTheirBodyCaptured)
{
    // A lambda's captures live in the lambda, not in the coroutine's frame. Routine::of has to
    // keep the lambda itself, as this temporary is gone before the first resume().
    Routine routine = Routine::of([held = Kept(kept), name = std::string(100, 'x')]() -> Routine {
        // Gives the value of the very first resume(), which no yield could receive.
        const Value first = co_await Routine::given;
        const Value second = co_yield name;
        co_yield first.text() + second.text();
    });
    routine.resume("1");
    EXPECT_EQ(routine.value(), std::string(100, 'x'));
    routine.resume("2");
    EXPECT_EQ(routine.value(), "12");
    EXPECT_GT(kept, 0);
    routine = {};
    EXPECT_EQ(kept, 0);
}

TEST_F(Routines, OneUnderWayCanBeTakenIn)
{
    Routine turns = playTurns(3, Kept(kept));
    turns.resume();
    // The copy refers to the same routine, which is paused at turn 1. The true that starts the
    // outer one answers that pause, so turn 2 comes next.
    Routine outer = Routine::of([turns]() -> Routine { co_await turns; });
    outer.resume(true);
    EXPECT_EQ(outer.value()["turn"], 2);
    EXPECT_FALSE(turns.resume(true)); // it belongs to the other now
    outer.resume(false);
    EXPECT_TRUE(outer.finished());
}

TEST_F(Routines, MayDropAndCantResumeThemselves)
{
    Routine self;
    // Starts as true, so that false can only come from the refused call inside.
    bool resumed = true;
    self = Routine::of([&self, &resumed, held = Kept(kept)]() -> Routine {
        resumed = self.resume();
        // Drops the last handle while the body still runs. The frame must survive until the body
        // returns, and only then is the capture freed.
        self = {};
        co_return;
    });
    EXPECT_TRUE(self.resume());
    EXPECT_FALSE(resumed);
    EXPECT_EQ(kept, 0);
}

TEST_F(Routines, ManyInnerOnesNeedNoDeepStack)
{
    // All 200,000 end within one resume(). If each one returned into the outer routine by a nested
    // call, the stack would overflow.
    Routine outer = Routine::of([]() -> Routine {
        for (int n = 0; n < 200'000; ++n)
            co_await Routine::of([]() -> Routine { co_return; });
        co_yield "done";
    });
    outer.resume();
    EXPECT_EQ(outer.value(), "done");
}
