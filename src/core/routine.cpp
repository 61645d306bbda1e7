/*
 * Runs a stack of coroutines as one. resume() continues the innermost handle until something
 * pauses or the stack is empty; awaiting an inner routine moves its handles onto the outer stack,
 * and its failure is thrown again in the body that awaited it.
 */
#include "core/routine.h"

#include <utility>

#include "core/log.h"

Routine::Routine(Handle body)
    : run(std::make_shared<Run>(body))
{
    body.promise().run = run.get();
}

Routine Routine::of(std::function<Routine()> body)
{
    // The function stays in this frame while its coroutine runs, and so do its captures.
    co_await body();
}

bool Routine::finished() const
{
    return !run || run->nested.empty();
}

const Value& Routine::value() const
{
    static const Value nothing;
    return run ? run->out : nothing;
}

bool Routine::resume(Value answer)
{
    const std::shared_ptr<Run> kept = run; // the work may drop the last hold on itself
    if (finished() || kept->running)
        return false;
    kept->running = true;
    kept->paused = false;
    kept->in = std::move(answer);
    while (!kept->nested.empty() && !kept->paused) {
        // A copy, since the resumed body may push onto the vector and so move its elements.
        const Handle innermost = kept->nested.back();
        innermost.resume();
        if (innermost.done())
            kept->nested.pop_back();
    }
    kept->running = false;
    const std::exception_ptr failure = kept->body.promise().failure;
    if (!failure)
        return true;
    errors::guard("routine", [&failure] { std::rethrow_exception(failure); });
    return false;
}

Routine::Answer Routine::promise_type::yield_value(const Value& out) const
{
    run->out = out;
    run->paused = true;
    return {*this, false};
}

// It may have been resumed by hand before, and hold others already.
void Routine::Inner::await_suspend(Handle outer) const
{
    // With a outside and b, c inside, the outer stack becomes a, b, c, and c goes on first.
    for (const Handle handle : std::exchange(routine.run->nested, {})) {
        handle.promise().run = outer.promise().run;
        outer.promise().run->nested.push_back(handle);
    }
}

void Routine::Inner::await_resume() const
{
    if (routine.run && routine.run->body.promise().failure)
        std::rethrow_exception(routine.run->body.promise().failure);
}

Value Routine::Answer::await_resume() const
{
    return promise.run->in;
}
