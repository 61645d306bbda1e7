// The log, and the one place where errors of handlers, timers and updates are reported.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace logging {

// A line on standard error: always in debug builds, in others when the environment variable CLUB_LOG is set.
void write(std::string_view line);

// What tests and tools listen to; it gets every line, in release builds too.
void setListener(std::function<void(std::string_view)> listener);

}

namespace errors {

// Gets every reported error; works before the first scene. The texts are for the log, not for players.
void setHook(std::function<void(const std::string& what)> hook);

// What tests listen to: it gets them too, whoever has the hook.
void setListener(std::function<void(const std::string& what)> listener);

// An error that keeps coming, as from an update that fails in every frame, is reported once. After a while
// without it, it counts as new.
void report(const std::string& what);

// Runs a callback; an exception in it is reported, with `where`, and goes no further.
// Answers whether it ran to its end.
bool guard(std::string_view where, const std::function<void()>& callback);

// The same for what the player has just tapped. Errors in it are reported each time.
bool guardTap(std::string_view where, const std::function<void()>& callback);

}
