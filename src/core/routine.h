// Long work in small steps, such as building the court or simulating a match turn by turn. A function
// that answers a Routine and pauses in its body is one; whoever holds it resumes it, mostly once a frame.
//
//     Routine loadCourt(Court& court, Value players)
//     {
//         for (const Value& player : players) {
//             court.add(player);
//             const Value answer = co_yield court.size(); // out at the pause, and in at the next resume
//         }
//         co_await loadHoops(court); // runs inside this one; its pauses pass out
//     }
//
// Parameters are kept by value, or must outlive the work. A lambda that captures needs Routine::of.
// gcc 12 can't compile a record in braces behind co_yield: give it a name first.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "core/value.h"

class Routine {
public:
    struct promise_type;

    Routine() = default; // finished

    // Runs on to the next pause or to the end. False when it had ended before, and when it fails: then
    // the error is reported. A routine that is running can't be resumed from within.
    bool resume(Value answer = {});
    const Value& value() const; // what the last pause carried out
    bool finished() const;      // to its end or by an error

    static Routine of(std::function<Routine()> body); // keeps what the body captured

    // `co_await Routine::given` answers what the latest resume brought; it doesn't pause.
    struct Given { };
    static constexpr Given given{};

private:
    using Handle = std::coroutine_handle<promise_type>;
    struct Run;
    struct Answer;
    struct Inner;

    explicit Routine(Handle body);

    std::shared_ptr<Run> run;
};

// One routine with those that run inside it.
struct Routine::Run {
    explicit Run(Handle b)
        : body(b)
        , nested{b}
    {
    }
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;
    ~Run() { body.destroy(); }

    Handle body;
    std::vector<Handle> nested; // the innermost last; empty at the end
    Value in;
    Value out;
    bool running = false;
    bool paused = false;
};

// What the latest resume brought, after a pause or at once.
struct Routine::Answer {
    bool await_ready() const noexcept { return atOnce; }
    void await_suspend(Handle) const noexcept { }
    Value await_resume() const;
    const promise_type& promise;
    bool atOnce;
};

struct Routine::Inner {
    bool await_ready() const { return routine.finished(); }
    void await_suspend(Handle outer) const;
    void await_resume() const;
    Routine routine;
};

struct Routine::promise_type {
    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const { }
    void unhandled_exception() { failure = std::current_exception(); }

    Answer yield_value(const Value& out) const;
    Inner await_transform(Routine inner) const { return {std::move(inner)}; }
    Answer await_transform(Given) const { return {*this, true}; }

    Run* run = nullptr; // of the outermost routine
    std::exception_ptr failure;
};
