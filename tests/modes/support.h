// A user who has done with the tutorial, in a game mode. Matches aren't played: the test sees how they are
// entered.
#pragma once

#include "core/clock.h"
#include "foundation/screens/alert_layer.h"
#include "lineup/support.h"
#include "tutorial/guide_manager.h"

class ModeTest : public LineupTest {
protected:
    ModeTest()
    {
        GuideManager::guideFinish();
        SceneManager::registerScene(scene_mode::battle, [this](const Value& entry, const Value&) {
            battle = entry;
            return nullptr;
        });
    }

    // It is noon when a test begins.
    void sleepUntilMidnight()
    {
        constexpr int halfADay = 12 * 3600; // seconds
        server.world()->clock.advance(halfADay);
        clocks::advance(halfADay);
        pass(5);
    }

    // The server does what is asked of it, but the user reads only that nobody has answered. What has become
    // of it is asked for, and the screens show it.
    void loseAnswer(const std::function<void()>& act, double untilAsked = 1)
    {
        server.next({.cut = true});
        act();
        pass(untilAsked);
        for (; cAlertLayer::isOpen(); pass(0.5))
            tapOn("cAlertLayer/Button_Sure");
        pass(3);
    }

    Value battle; // what the match was entered with
};
