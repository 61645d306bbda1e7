/*
 * Once its own transition is over, drops the unused textures and fades on to the target scene.
 */
#include "match_screens/passage_scene.h"

#include <utility>

#include "engine/pictures/texture.h"
#include "foundation/scenes/scene_manager.h"

namespace {

constexpr double untilNext = 0.01; // seconds

}

PassageScene::PassageScene(std::shared_ptr<Scene> target)
    : next(std::move(target))
{
}

void PassageScene::onTransitionFinish()
{
    Scene::onTransitionFinish();
    after(untilNext, [this] { goOn(); });
}

void PassageScene::goOn()
{
    if (stage::runningScene().get() != this) // another scene has just been asked for
        return;
    textures::dropUnused();
    // Must come before the next line, which empties `next` as it hands the scene over.
    SceneManager::state().cur_scene = next;
    stage::replace(std::exchange(next, nullptr), stage::usualFade);
}
