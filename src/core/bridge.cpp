/*
 * Looks up each call under "class.method" in one table, which begins with ownMethods() and which
 * answer() extends or overrides. Table, settings and recorded calls form a single state that
 * reset() replaces as a whole; the browser hook is kept apart and outlasts it. Callbacks are
 * wrapped before a method gets them, so that calling one only queues it for the main thread.
 */
#include "core/bridge.h"

#include <map>
#include <utility>

#include "core/background.h"
#include "core/bridge_methods.h"
#include "core/log.h"

namespace bridge {

namespace {

struct State {
    Settings settings;
    std::map<std::string, Method, std::less<>> methods = ownMethods();
    std::vector<Call> calls;
    bool recording = false;
};

State& state()
{
    static State state;
    return state;
}

std::function<bool(const std::string&)>& browser()
{
    static std::function<bool(const std::string&)> browser;
    return browser;
}

std::string keyOf(std::string_view className, std::string_view method)
{
    return std::string(className) + "." + std::string(method);
}

Callback inLaterFrame(const Callback& callback)
{
    if (!callback)
        return {};
    // Both lambdas hold their own callback and Value, as the caller's references may be gone by
    // the time the result is delivered. An empty callback stays empty, so that methods can test
    // for it.
    return [callback](const Value& value) { background::post([callback, value] { callback(value); }); };
}

}

Settings& settings()
{
    return state().settings;
}

Answer call(
    std::string_view className, std::string_view method, const Value& arguments, const Callback& callback)
{
    // Comes before the lookup, so that calls of methods that don't exist are recorded too.
    if (state().recording)
        state().calls.push_back({std::string(className), std::string(method), arguments.copy()});
    const auto found = state().methods.find(keyOf(className, method));
    if (found == state().methods.end())
        return {};
    const Method now = found->second; // it may replace itself
    return now(arguments, inLaterFrame(callback));
}

bool has(std::string_view className, std::string_view method)
{
    return state().methods.contains(keyOf(className, method));
}

void answer(std::string_view className, std::string_view method, Method answer)
{
    state().methods.insert_or_assign(keyOf(className, method), std::move(answer));
}

void answer(std::string_view className, std::string_view method, const Value& result)
{
    answer(className, method, [result](const Value&, const Callback&) { return Answer{true, result}; });
}

bool openWebPage(const std::string& url)
{
    const bool isWeb = url.starts_with("http://") || url.starts_with("https://");
    // The length is given because the list ends with a NUL, which would otherwise only end the
    // literal and not be searched for.
    const bool isPlain = url.find_first_of(std::string_view(" \t\r\n\0", 5)) == std::string::npos;
    return isWeb && isPlain && browser() && browser()(url);
}

void setBrowser(std::function<bool(const std::string&)> newBrowser)
{
    browser() = std::move(newBrowser);
}

void reset()
{
    // Assigned in place: references from settings() and calls() stay valid and show the new state.
    state() = {};
}

void record(bool on)
{
    state().recording = on;
    // Stopping clears the list as well, so read calls() before record(false).
    state().calls.clear();
}

const std::vector<Call>& calls()
{
    return state().calls;
}

}
