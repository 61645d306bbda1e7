// Per-frame updates and timers. Those of a node (Node::everyFrame, after, every) stand still while it is
// off stage and end with its clean-up; the free ones here always run, across scenes.
#pragma once

#include <concepts>
#include <functional>
#include <memory>

// How far time has moved since the callback's last call.
struct Tick {
    double step; // what drives the game: at most 0.1 s a frame, whatever blocked
    double real; // real seconds, waits included: for countdowns of server times
};

// A callback that may take the tick or leave it.
class TickCallback {
public:
    template <class Function>
    requires(std::invocable<Function&, const Tick&> || std::invocable<Function&>)
        TickCallback(Function function)
    {
        if constexpr (std::invocable<Function&, const Tick&>)
            call = std::move(function);
        else
            call = [f = std::move(function)](const Tick&) mutable { f(); };
    }
    void operator()(const Tick& tick) const { call(tick); }

private:
    std::function<void(const Tick&)> call;
};

// Stands for one update or timer. Copies stand for the same one; cancelling twice is harmless, and
// letting go of the handle cancels nothing.
class TimerHandle {
public:
    TimerHandle() = default;
    void cancel();
    bool active() const;

    struct Entry;
    explicit TimerHandle(std::weak_ptr<Entry> of)
        : entry(std::move(of))
    {
    }

private:
    std::weak_ptr<Entry> entry;
};

namespace timers {

TimerHandle everyFrame(TickCallback callback, int priority = 0); // lower priorities first
TimerHandle after(double seconds, TickCallback callback);
TimerHandle every(double seconds, TickCallback callback); // at most once a frame; missed calls are dropped

}
