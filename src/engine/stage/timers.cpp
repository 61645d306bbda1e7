/*
 * Calls functions back after a time, at intervals or once a frame, for a node or for nobody in
 * particular. Each request becomes an Entry that the lists in State keep alive, while the
 * TimerHandle given back only watches it. In a frame runDue comes first, then runUpdates, and
 * sweep near the end. Cancelling merely marks an entry, so the lists keep their shape while
 * callbacks run, and sweep takes it out later.
 */
#include "engine/stage/timers.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/clock.h"
#include "core/log.h"
#include "engine/stage/stage_parts.h"

struct TimerHandle::Entry {
    using Owner = std::shared_ptr<const Node*>; // it points to none when the node has cancelled its timers

    TickCallback callback;
    Owner owner; // none: always runs
    int priority = 0;
    bool repeats = true;
    double interval = 0;
    double left = 0;    // until it is due
    double stepped = 0; // frame time since the last call
    // Begins at creation, so the first call's real time covers the whole wait before it.
    double lastCall = clocks::monotonic();
    unsigned long born = stage::frameNumber();
    bool cancelled = false;

    bool over() const { return cancelled || (owner && !*owner); }
};

namespace {

using EntryPtr = std::shared_ptr<TimerHandle::Entry>;
using Owner = TimerHandle::Entry::Owner;

struct State {
    std::vector<EntryPtr> updates; // by priority, then in order of adding
    std::vector<EntryPtr> freshUpdates;
    std::vector<EntryPtr> timers; // in order of creation
    // Spares sweep the walk through the lists when nothing has ended.
    bool someCancelled = false;
};

// Never freed: nodes that end with the program still cancel their timers.
State& state()
{
    static State& state = *new State;
    return state;
}

bool runs(const TimerHandle::Entry& entry)
{
    // over() has to be asked first: after cancelAll the owner's cell holds null, and the last test
    // dereferences it.
    return !entry.over() && entry.born != stage::frameNumber()
        && (!entry.owner || stage::timeRunsFor(**entry.owner));
}

void call(TimerHandle::Entry& entry, std::string_view kind)
{
    // Both counts start anew before the callback runs, so time spent blocking in it goes into the
    // next call's real time. Off stage only real time grows: after 2 s away an update may get a
    // step of 0.03 and a real of 2.03.
    const double now = clocks::monotonic();
    const Tick tick{entry.stepped, now - entry.lastCall};
    entry.stepped = 0;
    entry.lastCall = now;
    errors::guard(kind, [&] { entry.callback(tick); });
}

// The next due time in the same rhythm; calls that were missed are dropped.
double nextDue(const TimerHandle::Entry& entry)
{
    // So short an interval is due again in the next frame, and 0 is never divided by.
    if (entry.interval <= timeTolerance)
        return 0;
    // With an interval of 0.03 and left at -0.07, two further calls were missed, and -0.07 + 0.03
    // * 3 gives 0.02.
    const double missed = std::floor((timeTolerance - entry.left) / entry.interval);
    return entry.left + entry.interval * (missed + 1);
}

Owner ownerOf(const Node& node)
{
    // All entries of a node share this cell. After cancelAll the next request makes a new one, so
    // the old entries stay ended.
    Owner& owner = StageAccess::ownLife(node).timerOwner;
    if (!owner)
        owner = std::make_shared<const Node*>(&node);
    return owner;
}

TimerHandle addTimer(Owner owner, double seconds, bool repeats, TickCallback&& callback)
{
    auto entry = std::make_shared<TimerHandle::Entry>(std::move(callback));
    entry->owner = std::move(owner);
    entry->repeats = repeats;
    // Negative numbers and NaN become 0, which is due at the first countdown.
    entry->interval = entry->left = seconds > 0 ? seconds : 0;
    state().timers.push_back(entry);
    return TimerHandle(entry);
}

TimerHandle addUpdate(Owner owner, int priority, TickCallback&& callback)
{
    auto entry = std::make_shared<TimerHandle::Entry>(std::move(callback));
    entry->owner = std::move(owner);
    entry->priority = priority;
    state().freshUpdates.push_back(entry);
    return TimerHandle(entry);
}

void sortInFreshUpdates()
{
    auto& updates = state().updates;
    for (EntryPtr& fresh : std::exchange(state().freshUpdates, {})) {
        // A fresh entry goes behind its equals: a new 0 among 0, 0, 5 lands just before the 5.
        const auto place = std::ranges::upper_bound(
            updates, fresh->priority, {}, [](const EntryPtr& entry) { return entry->priority; });
        updates.insert(place, std::move(fresh));
    }
}

}

void TimerHandle::cancel()
{
    if (const auto alive = entry.lock())
        alive->cancelled = state().someCancelled = true;
}

bool TimerHandle::active() const
{
    // A timer that fires once is already inactive inside its own callback, as runDue marks it
    // before the call.
    const auto alive = entry.lock();
    return alive && !alive->over();
}

TimerHandle Node::everyFrame(TickCallback callback, int priority)
{
    return addUpdate(ownerOf(*this), priority, std::move(callback));
}

TimerHandle Node::after(double seconds, TickCallback callback)
{
    return addTimer(ownerOf(*this), seconds, false, std::move(callback));
}

TimerHandle Node::every(double seconds, TickCallback callback)
{
    return addTimer(ownerOf(*this), seconds, true, std::move(callback));
}

namespace timers {

TimerHandle everyFrame(TickCallback callback, int priority)
{
    return addUpdate(nullptr, priority, std::move(callback));
}

TimerHandle after(double seconds, TickCallback callback)
{
    return addTimer(nullptr, seconds, false, std::move(callback));
}

TimerHandle every(double seconds, TickCallback callback)
{
    return addTimer(nullptr, seconds, true, std::move(callback));
}

void runDue(double step)
{
    // Counting down and calling are separate passes, because a callback may add to the timers and
    // that would break a loop over them.
    std::vector<EntryPtr> due;
    for (const EntryPtr& entry : state().timers) {
        if (!runs(*entry))
            continue;
        entry->left -= step;
        entry->stepped += step;
        if (entry->left <= timeTolerance)
            due.push_back(entry);
    }
    // Whole microseconds, so that rounding doesn't part timers that are due at the same moment.
    std::ranges::stable_sort(due, {}, [](const EntryPtr& entry) { return std::llround(entry->left * 1e6); });
    for (const EntryPtr& entry : due) {
        // An earlier callback may have cancelled this one or stopped its node's time. In the
        // second case left stays as it is, so the call comes once time runs again.
        if (!runs(*entry))
            continue;
        if (entry->repeats)
            entry->left = nextDue(*entry);
        else
            entry->cancelled = state().someCancelled = true;
        call(*entry, "timer");
    }
}

void runUpdates(double step)
{
    sortInFreshUpdates();
    // Callbacks may add updates, but those wait in freshUpdates, and cancelled ones stay until the sweep.
    for (const EntryPtr& entry : state().updates) {
        if (!runs(*entry))
            continue;
        entry->stepped = step;
        call(*entry, "update");
    }
}

void cancelAll(const Node& node)
{
    auto* const life = StageAccess::life(node);
    // A node without timers has no cell. Otherwise nulling the cell ends all its entries at once,
    // without a search through the lists.
    if (!life || !life->timerOwner)
        return;
    *std::exchange(life->timerOwner, nullptr) = nullptr;
    state().someCancelled = true;
}

void sweep()
{
    // Cleared before anything is freed, so that cancellations caused by the freeing are kept for
    // the next sweep.
    if (!std::exchange(state().someCancelled, false))
        return;
    std::vector<EntryPtr> ended; // what the callbacks hold may cancel further ones when it is freed
    for (auto* list : {&state().updates, &state().freshUpdates, &state().timers}) {
        // Stable, since upper_bound needs the updates sorted and timers due together are called in
        // order of creation.
        const auto rest
            = std::ranges::stable_partition(*list, [](const EntryPtr& entry) { return !entry->over(); });
        std::ranges::move(rest, std::back_inserter(ended));
        list->erase(rest.begin(), rest.end());
    }
}

void reset()
{
    // The state is empty before the old entries are freed, so whatever their callbacks let go of
    // can still cancel timers.
    const State last = std::exchange(state(), {});
}

int count()
{
    int count = 0;
    for (const auto* list : {&state().updates, &state().freshUpdates, &state().timers})
        count += int(std::ranges::count_if(*list, [](const EntryPtr& entry) { return !entry->over(); }));
    return count;
}

}
