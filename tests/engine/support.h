// For tests of what happens on the stage: a headless stage for each test, frames by hand, and what was
// reported meanwhile.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/stage/stage.h"

// Opens the stage at noon of an ordinary Wednesday, with one empty scene on it, and closes it after the test.
// Frames are drawn only after stage::drawFrames(true). An error that a callback let out fails the test,
// unless the test has taken it from `errors`.
class StageTest : public testing::Test {
protected:
    explicit StageTest(const stage::Settings& settings = {.headless = true});
    void TearDown() override; // fixtures that have their own call this one last

    std::shared_ptr<Scene> scene;
    std::vector<std::string> errors;
};

void frames(int count, double step = stage::frameSeconds);
void pass(double seconds);                    // in usual frames
void drag(Vec2 from, Vec2 to, int steps = 4); // and lifts the finger, a frame for each step
