// The log, and the one place where errors of handlers, timers and updates are reported.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace logging {

// A line on standard error. Release builds write none.
void write(std::string_view line);

// What tests and tools listen to; it gets every line, in release builds too.
void setListener(std::function<void(std::string_view)> listener);

}

namespace errors {

// Gets every reported error; works before the first scene. The same text in a row is reported once.
void setHook(std::function<void(const std::string& what)> hook);

void report(const std::string& what);

// Runs a callback; an exception in it is reported, with `where`, and goes no further.
// Answers whether it ran to its end.
bool guard(std::string_view where, const std::function<void()>& callback);

}
