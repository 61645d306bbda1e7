// A user who has done with the tutorial, in a game mode. Matches aren't played: the test sees how they are
// entered.
#pragma once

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

    Value battle; // what the match was entered with
};
