// Work beside the frame loop, and the queue through which its results reach the main thread.
#pragma once

#include <functional>

namespace background {

// Runs `work` on another thread, then `done` on the main thread in a later deliver(), also when `work` threw.
// Nothing ends them before: what they refer to has to last, or to be held weakly.
void run(std::function<void()> work, std::function<void()> done = {});

// Hands a result to the main thread; may be called on any thread.
void post(std::function<void()> result);

// Step 2 of the frame loop: runs the results that have come in, each guarded. Those that arrive meanwhile
// wait for the next frame.
void deliver();

// Moves transfers on and delivers nothing; every wait calls it, so that they don't time out meanwhile.
void progress();
void onProgress(std::function<void()> step); // for good: called in every progress() from now on

// Whether work or results are still under way, which tests wait for.
bool busy();

}
