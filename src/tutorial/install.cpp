/*
 * Resets the tutorial and then fills in the hooks through which the network and scene code reach
 * it. Where a hook deals in plain section numbers, a lambda converts them to `mode`; where the
 * signatures agree, the function itself is stored.
 */
#include "tutorial/install.h"

#include "foundation/scenes/scene_manager.h"
#include "protocol/hooks.h"
#include "tutorial/guide_manager.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/new_guide_manager.h"

void tutorial::install()
{
    using GuideManager::mode;
    using GuideManager::state;
    GuideManager::reset();

    auto& sections = cNetwork::hooks().GuideManager;
    sections.isSection = [](int section) { return GuideManager::isSection(mode(section)); };
    sections.setSection = [](int section) { state().modeSection = mode(section); };
    sections.switchOff = GuideManager::switchOff;
    sections.guideFinish = [] { GuideManager::guideFinish(); };
    sections.openDemoMatch = [] {
        GuideManager::gotoGuide(mode::begin);
        GuideManager::hooks().openDemoMatch();
    };
    auto& guides = cNetwork::hooks().NewGuideManager;
    guides.isFinish = NewGuideManager::isFinish;
    guides.canGuidePlayer = NewGuideManager::canGuidePlayer;
    guides.open = NewGuideManager::open;
    SceneManager::hooks().updateGuide = GuideManager::updateGUide;
    SceneManager::hooks().forgetGuideLayer = GuideManager::forgetGuideLayer;
    // The state holds the layer weakly, so this gives null once it has gone, and whoever asks must
    // test for that.
    SceneManager::hooks().guideLayer = [] { return GuideManager::state().guideLayer.lock(); };
    SceneManager::hooks().rewindGuide = GuideManager::rewindGuide;
    // The tutorial has led to a screen that isn't there: until the next login it leaves the user alone.
    SceneManager::hooks().removeGuide = [] {
        // Only a running guide is switched off, but removeGuide() follows in either case.
        if (GuideManager::isGuide())
            GuideManager::switchOff();
        GuideManager::removeGuide();
    };
}
