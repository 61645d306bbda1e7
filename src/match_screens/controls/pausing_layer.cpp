/*
 * Stops the match when the layer enters the stage and lets it run on when close() is called. A
 * subclass must leave through one of the two close() methods, since removing the layer alone would
 * leave the match standing.
 */
#include "match_screens/controls/pausing_layer.h"

#include "engine/layouts/layout.h"
#include "foundation/screens/mylib.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int darkness = 196;

}

PausingLayer::PausingLayer(court::Match& ownMatch, std::string_view layoutFile)
    : cUIBaseLayer({0, 0, 0}, darkness)
    , isTaught(GuideManager::isSection(GuideManager::mode::jrv_battle)
          && !GuideManager::state().guideLayer.expired())
    , match(ownMatch)
{
    const std::shared_ptr<Widget> layout = layouts::get(layoutFile);
    mylib::setUI2Center(*layout);
    add(layout);
}

// Not before: a layer that can't be built leaves the match running.
void PausingLayer::onEnter()
{
    cUIBaseLayer::onEnter();
    match.pauseGame();
}

void PausingLayer::close()
{
    match.resumeGame();
    removeSelf();
}

void PausingLayer::close(const Lesson& lesson)
{
    close();
    const int step = GuideManager::state().guideStep;
    // With a lesson {9, 10, button}, closing at step 9 points the guide at that button and closing
    // at step 10 runs the script on.
    if (isTaught && step == lesson.ownClosed)
        GuideManager::guideMainScene(lesson.otherButton);
    else if (isTaught && step == lesson.otherClosed)
        GuideManager::guideScript();
}
