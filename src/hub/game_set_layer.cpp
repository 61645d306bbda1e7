/*
 * Binds each check box to a flag in the saved settings. A change is stored in the flag, shown in
 * the caption, applied and then saved, so there is nothing to confirm. Music reacts at once, while
 * for sound effects only the flag changes here.
 */
#include "hub/game_set_layer.h"

#include <functional>

#include "engine/stage/audio.h"
#include "engine/widgets/button.h"
#include "foundation/settings/game_save.h"
#include "foundation/settings/sound_manager.h"

namespace {

void applyMusic(bool on)
{
    if (!on)
        soundManager::pauseBackgroundMusic();
    else if (audio::musicPlaying())
        soundManager::resumeBackgroundMusic();
    else
        soundManager::playMainBGMusic();
}

void wire(
    CheckBox& box, bool& setting, const std::function<void(bool on)>& apply = [](bool) {})
{
    auto& caption = box.get<Widget>("Label_Text");
    const auto show = [&caption](bool on) { caption.setText(on ? "ON" : "OFF"); };
    // The box gets its state before the handler is attached, so opening the popup can't count as a
    // change and save.
    box.setChecked(setting);
    show(setting);
    // The handler keeps a reference to the flag, which therefore has to outlive the box.
    box.onChange([&setting, show, apply](bool on) {
        setting = on;
        show(on);
        apply(on);
        cGameSave::save_record();
    });
}

}

GameSetLayer::GameSetLayer()
    : BasicLayer("Setting.json")
{
    const auto& panel = get<Widget>("Panel_Upper");
    wire(panel.get<CheckBox>("CheckBox_Music"), cGameSave::settings().bMusic, applyMusic);
    wire(panel.get<CheckBox>("CheckBox_Sound"), cGameSave::settings().bSfx);
    get<Widget>("Panel_Title/Button_Close").onTap([this] { removeSelf(); });
}
