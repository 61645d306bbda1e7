#include "modes/ladder/new_game_schedule_layer.h"

#include <utility>

#include "engine/stage.h"
#include "foundation/controls.h"
#include "foundation/effects/effects.h"

NewGameScheduleLayer::NewGameScheduleLayer(std::function<void()> start, std::function<void()> cancel)
    : BasicLayer("Back_To_Back_Interface_New_Game.json")
{
    auto& sureButton = get<Widget>("Button_Sure");
    sureButton.onTap([this, &sureButton, start = std::move(start)] {
        setAvailable(sureButton, false);
        const EffectPtr announcement = cFX::createNewGameSchedule();
        announcement->setPosition(ownPoint(stage::middle()));
        add(announcement);
        cFX::addAnimationEndEventHandle(announcement, start);
    });
    get<Widget>("Button_No").onTap([this, cancel = std::move(cancel)] {
        removeSelf();
        cancel();
    });
}
