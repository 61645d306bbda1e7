/*
 * Connects matches to the rest of the game: the scene manager learns which scene a battle opens
 * and which passage leads to the next scene, and the tutorial gets two functions to call.
 */
#include "match_screens/install.h"

#include <memory>

#include "foundation/scenes/scene_manager.h"
#include "match/simulation/match_report.h"
#include "match_screens/match_scene.h"
#include "match_screens/passage_scene.h"
#include "match_screens/result/result_screens.h"
#include "match_screens/scene_game.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double demoSeed = 761;

void openDemoMatch()
{
    // The seed is set before the scene opens, since its loading begins the simulation.
    match_report::setRandomSeed(demoSeed);
    SceneManager::tranforScene(scene_mode::battle, {{"match", int(court::MATCH_MODE::DEMO)}});
}

void turnEventRead()
{
    // Any other running scene gives null here and is passed over.
    if (const auto scene = std::dynamic_pointer_cast<MatchScene>(stage::runningScene()))
        scene->turnEventRead();
}

}

void match_screens::install()
{
    SceneManager::registerScene<MatchScene>(scene_mode::battle);
    SceneManager::hooks().passage
        = [](const std::shared_ptr<Scene>& next) { return std::make_shared<PassageScene>(next); };
    GuideManager::hooks().openDemoMatch = openDemoMatch;
    GuideManager::hooks().turnEventRead = turnEventRead;
    installResults();
}
