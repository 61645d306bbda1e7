/*
 * Holds one record of values by key that readers share. A value comes in through keepData, which
 * first asks told_anew whether it is news, and getKeepData notes each reading before it hands the
 * value out.
 */
#include "foundation/user/replies.h"

#include <set>
#include <string>
#include <utility>

#include "core/log.h"
#include "foundation/user/told_anew.h"

namespace {

struct State {
    Value data = Value::record();
    std::set<std::string, std::less<>> keys; // that somebody keeps
};

State& state()
{
    static State& state = *new State;
    return state;
}

}

namespace SceneManager {

void keepData(std::string_view key, Value value)
{
    if (told_anew::isNews(key, state().data[key], value))
        state().data.set(key, std::move(value));
}

void expectData(std::string_view key)
{
    state().keys.emplace(key);
}

Value getKeepData(std::string_view key)
{
    // Until a first key has been announced, no reading is reported.
    if (!state().keys.empty() && !state().keys.contains(key))
        errors::report("Nothing is ever kept under the name " + std::string(key));
    noteReading(key);
    const Value kept = state().data[key];
    return kept ? kept : Value();
}

Value lastVisit(std::string_view screen)
{
    // Kept before it is returned, so that what the screen writes into it is found on the next
    // visit.
    if (!state().data.has(screen))
        keepData(screen, Value::record());
    return state().data[screen];
}

Value allData()
{
    return state().data;
}

void forgetData()
{
    state().data = Value::record();
}

}
