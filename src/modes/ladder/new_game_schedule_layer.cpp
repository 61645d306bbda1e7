#include "modes/ladder/new_game_schedule_layer.h"

#include <utility>

#include "engine/stage/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "modes/ladder/record.h"
#include "protocol/mode_entries.h"

NewGameScheduleLayer::NewGameScheduleLayer(std::function<bool()> ownStart, std::function<void()> cancel)
    : BasicLayer("Back_To_Back_Interface_New_Game.json")
    , start(std::move(ownStart))
{
    get<Widget>("Button_Sure").onTap([this] { celebrate(); });
    get<Widget>("Button_No").onTap([this, cancel = std::move(cancel)] {
        removeSelf();
        cancel();
    });
}

// Without an answer nobody knew whether the ladder had begun. If the try is gone it has.
bool NewGameScheduleLayer::showAnew()
{
    if (ladder::record()["count"].number() <= 0) {
        SceneManager::keepData(sceneMainMenu::isShowNextAnimation, true);
        SceneManager::tranforScene(scene_mode::backtoback);
    }
    return true;
}

// Alone on the dark: the question has been answered, and nothing can be closed before the ladder has begun.
void NewGameScheduleLayer::celebrate()
{
    auto& sureButton = get<Widget>("Button_Sure");
    setAvailable(sureButton, false);
    auto& question = get<Widget>("Back_To_Back_Interface_New_Game");
    question.setVisible(false);
    auto& dark = make<cUIBaseLayer>();
    const EffectPtr announcement = cFX::createNewGameSchedule();
    announcement->setPosition(dark.ownPoint(stage::middle()));
    dark.add(announcement);
    cFX::addAnimationEndEventHandle(announcement, [this, &sureButton, &question, &dark] {
        if (start())
            return;
        dark.removeSelf();
        setAvailable(sureButton, true);
        question.setVisible(true);
    });
}
