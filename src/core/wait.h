// Blocking on the one thread that there is, until something has happened or time is up.
#pragma once

#include <functional>
#include <initializer_list>

// Answers whether the condition came true in time (the limit is in seconds). It is asked again when
// one of the descriptors can be read, and at short intervals. An exception in it ends the wait and
// travels on. Waits nest. Time is that of core/clock.h: while a test holds the clocks, waits advance
// them, and a condition or hook that advances them further ends the wait the sooner.
bool waitUntil(
    const std::function<bool()>& condition, double limit, std::initializer_list<int> descriptors = {});

void sleepFor(double seconds);

// Called between looks at the condition, at least every 10 ms: the engine serves the window here and
// answers false when the application is closing, which ends every wait as timed out.
void setWaitHook(std::function<bool()> hook);
