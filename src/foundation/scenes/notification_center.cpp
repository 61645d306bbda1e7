/*
 * Calls waiting observers by name: postNotification takes each off the list before calling it, so
 * whoever wants to hear again must register again. Delayed posts queue up, and a timer hands them
 * out one per tick. Initialising empties both lists but leaves the timer going.
 */
#include "foundation/scenes/notification_center.h"

#include <deque>
#include <vector>

namespace {

struct Post {
    std::string name;
    Value sender;
};

struct State {
    std::vector<std::shared_ptr<const NotificationObserver>> observers; // in the order of registering
    std::deque<Post> posts;
    TimerHandle schedulerEntry;
};

State& state()
{
    static State& state = *new State;
    return state;
}

}

namespace NotificationCenter {

void initNotificationCenter()
{
    state().observers.clear();
    state().posts.clear();
}

void registeObserver(NotificationObserver observer)
{
    state().observers.push_back(std::make_shared<const NotificationObserver>(std::move(observer)));
}

int getObserverNum()
{
    return int(state().observers.size());
}

void removeObserver(std::string_view name)
{
    std::erase_if(state().observers, [&](const auto& observer) { return observer->name_ == name; });
}

void postNotification(std::string_view name, const Value& sender)
{
    // A copy, since a called function may register or remove observers. One that it adds under
    // this name waits for the next post.
    const auto standing = state().observers;
    for (const auto& observer : standing) {
        if (observer->name_ != name || std::erase(state().observers, observer) == 0)
            continue; // an earlier one may have removed it
        if (const auto object = observer->obj_.lock())
            observer->func_(*object, sender);
    }
}

void postNotificationWithDelay(std::string_view name, const Value& sender)
{
    state().posts.push_back({std::string(name), sender});
    if (!state().schedulerEntry.active())
        state().schedulerEntry = timers::every(0.01, callPost);
}

void callPost()
{
    if (state().posts.empty())
        return;
    // Taken off the queue before delivery, so the handler can post more or clear the queue
    // meanwhile.
    const Post post = std::move(state().posts.front());
    state().posts.pop_front();
    if (post.sender)
        postNotification(post.name, post.sender);
}

}
