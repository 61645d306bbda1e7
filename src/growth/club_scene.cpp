/*
 * Builds the club screen from its layout and connects the buttons, the music box and the figure to
 * their actions. The figure dribbles in a loop; a shot or a pass plays once, and the event at its
 * end brings the loop back. The name typed into the edit box goes to the label once it is found
 * not to be blank.
 */
#include "growth/club_scene.h"

#include "foundation/backdrop.h"
#include "core/text.h"
#include "engine/button.h"
#include "engine/edit_box.h"
#include "engine/text_label.h"
#include "foundation/game_save.h"
#include "foundation/scene_manager.h"
#include "foundation/sound_manager.h"

namespace {

constexpr std::string_view idleClip = "Dribble";
constexpr soundManager::Sound playRefused{"error.wav"}, playAccepted{"success.wav"};

void switchMusic(bool on)
{
    // The choice is saved before the music changes, and the box shows it when the scene is built
    // again.
    cGameSave::settings().bMusic = on;
    cGameSave::save_record();
    on ? soundManager::playMainBGMusic() : soundManager::stopBackgroundMusic();
}

}

ClubScene::ClubScene()
    : BasicScene("PlayerCenter")
{
    addBackdrop(*this, "Arena-Background.png");
    layout = &make<BasicLayer>("Club.json");
    layout->get<Button>("Button_Dribble").onTap([this] { figure->play(idleClip, true); });
    layout->get<Button>("Button_Shoot").onTap([this] { playOnce("Shoot"); });
    layout->get<Button>("Button_Pass").onTap([this] { playOnce("Pass"); });
    layout->get<Button>("Button_Rename").onTap([this] { rename(); });
    auto& musicBox = layout->get<CheckBox>("CheckBox_Music");
    musicBox.setChecked(cGameSave::settings().bMusic);
    // Attached after the saved choice is shown, so that showing it can't reach switchMusic.
    musicBox.onChange(switchMusic);
    layout->get<Button>("Button_Town").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    // Sets the figure that the handlers above use; they read it when tapped, not when they are
    // attached.
    showFigure();
}

void ClubScene::showFigure()
{
    auto& place = layout->get<Widget>("Node_Figure");
    figure = &place.make<Skeleton>("First-Player.json", "First-Player.atlas");
    figure->setPosition(place.size().width / 2, 0);
    figure->play(idleClip, true);
    figure->onEvent([this](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            figure->play(idleClip, true);
    });
}

void ClubScene::playOnce(std::string_view clip)
{
    soundManager::playSound_Ball_bounce();
    figure->play(clip, false);
}

void ClubScene::rename()
{
    auto& box = layout->get<EditBox>("Edit_Name");
    box.endInput();
    const std::string name(text::trim(box.text()));
    // A name of blanks alone is empty after trimming. The label and the typed text then stay as
    // they are.
    if (name.empty())
        return playRefused();
    setText(layout->get<TextLabel>("Text_Club"), name);
    box.setText("");
    playAccepted();
}
