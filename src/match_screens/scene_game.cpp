/*
 * Holds the record of the last match and leads to its result and away from it; leave falls back to
 * the main scene when returnToMode hasn't changed the running one.
 */
#include "match_screens/scene_game.h"

#include "foundation/scenes/scene_manager.h"
#include "match_screens/result/result_screens.h"

namespace sceneGame {

Played& played()
{
    // Never deleted, so the reference stays valid until the program ends.
    static Played& played = *new Played;
    return played;
}

void openMatchResultLayer(const Value& settlement)
{
    const court::MATCH_MODE mode = played().match_mode;
    SceneManager::addLayerClass("battle_report_layer", {{"mode", int(mode)}, {"i", settlement}});
    if (SceneManager::state().cur_layer.expired()) // it can't be shown, and the match is over
        leave(mode);
}

void leave(court::MATCH_MODE mode)
{
    const auto match = stage::runningScene();
    match_screens::returnToMode(mode);
    if (stage::runningScene() == match)
        SceneManager::tranforScene(scene_mode::main);
}

}
