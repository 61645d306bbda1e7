/*
 * Passes log lines and errors on to whoever listens. One State, behind one mutex, holds the
 * listeners, the hook and the errors heard lately. Callbacks are copied under the lock and called
 * after it is released, so that they may log or report themselves. An error goes from guard to
 * report, which drops quick repeats, then to the log, the listener and the hook.
 */
#include "core/log.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <mutex>
#include <utility>

#include "core/clock.h"

namespace {

// Seconds. Whatever fails again and again does so at least once a second, as screens tick.
constexpr double quietTime = 1.5;

#ifdef NDEBUG
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif

struct State {
    std::mutex mutex; // background work logs too
    std::function<void(std::string_view)> listener;
    // The environment is read once, when the State is made.
    const bool shown = isDebugBuild || std::getenv("CLUB_LOG");
    std::function<void(const std::string&)> errorHook, errorListener;
    std::map<std::string, double> recentErrors; // when each of them came last
    std::atomic<bool> tapping = false;
};

// Never freed: objects that end with the program may still have something to say.
State& state()
{
    static State& state = *new State;
    return state;
}

}

namespace logging {

void write(std::string_view line)
{
    std::function<void(std::string_view)> listener;
    {
        const std::lock_guard lock(state().mutex);
        listener = state().listener;
        if (state().shown)
            std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
    }
    if (listener)
        listener(line);
}

void setListener(std::function<void(std::string_view)> listener)
{
    const std::lock_guard lock(state().mutex);
    state().listener = std::move(listener);
}

}

namespace errors {

namespace {

using Hook = std::function<void(const std::string&)>;

void replace(Hook State::*place, Hook hook)
{
    const std::lock_guard lock(state().mutex);
    state().*place = std::move(hook);
    state().recentErrors.clear(); // the new one hasn't heard of them
}

void tell(const Hook& hook, const std::string& what)
{
    try {
        if (hook)
            hook(what);
    } catch (...) {
        // Not reported as an error, since that would call the failing hook again.
        logging::write("error: the error hook failed");
    }
}

}

void setHook(Hook hook)
{
    replace(&State::errorHook, std::move(hook));
}

void setListener(Hook listener)
{
    replace(&State::errorListener, std::move(listener));
}

void report(const std::string& what)
{
    Hook hook, listener;
    {
        const std::lock_guard lock(state().mutex);
        const double now = clocks::monotonic();
        std::erase_if(
            state().recentErrors, [now](const auto& error) { return now - error.second > quietTime; });
        // Repeats renew the time too: an error at 0, 1 and 2 seconds passes only at 0, and at 3.6
        // it is new again, 1.6 seconds after the last.
        const bool isNew = state().recentErrors.insert_or_assign(what, now).second;
        if (!isNew && !state().tapping)
            return;
        hook = state().errorHook;
        listener = state().errorListener;
    }
    // Only now, with the lock released: write takes the same mutex, which one thread can't lock
    // twice.
    logging::write("error: " + what);
    tell(listener, what);
    tell(hook, what);
}

bool guard(std::string_view where, const std::function<void()>& callback)
{
    try {
        callback();
        return true;
    } catch (const std::exception& error) {
        report(std::string(where) + ": " + error.what());
    } catch (...) {
        report(std::string(where) + ": unknown error");
    }
    return false;
}

bool guardTap(std::string_view where, const std::function<void()>& callback)
{
    // The earlier state is kept, so that a tap handled within another doesn't end the outer one's.
    const bool outer = state().tapping.exchange(true);
    const bool done = guard(where, callback);
    state().tapping = outer;
    return done;
}

}
