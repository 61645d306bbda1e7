#include "core/log.h"

#include <cstdio>
#include <exception>
#include <mutex>
#include <utility>

namespace {

struct State {
    std::mutex mutex; // background work logs too
    std::function<void(std::string_view)> listener;
    std::function<void(const std::string&)> hook;
    std::string lastError;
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
#ifndef NDEBUG
        std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
#endif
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

void setHook(std::function<void(const std::string&)> hook)
{
    const std::lock_guard lock(state().mutex);
    state().hook = std::move(hook);
    state().lastError.clear(); // the new one hasn't heard it
}

void report(const std::string& what)
{
    std::function<void(const std::string&)> hook;
    {
        const std::lock_guard lock(state().mutex);
        if (what == state().lastError)
            return;
        state().lastError = what;
        hook = state().hook;
    }
    logging::write("error: " + what);
    try {
        if (hook)
            hook(what);
    } catch (...) {
        logging::write("error: the error hook failed");
    }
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

}
