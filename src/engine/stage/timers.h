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

// Made from a function that takes a Tick, or from one that takes nothing.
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

// Cancels one update or timer. It can be copied, and cancelling twice is harmless. The timer runs on when its
// handle is gone.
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
