/*
 * Builds the club's screen from a layout file and ties its buttons to one animated figure, which
 * loops an idle clip between single moves. The constructor wires the controls, then creates the
 * figure, then starts the music if its box is checked.
 */
#include "app/club_scene.h"

#include "app/backdrop.h"
#include "core/files.h"
#include "core/text.h"
#include "engine/audio.h"
#include "engine/button.h"
#include "engine/edit_box.h"
#include "engine/text_label.h"
#include "foundation/scene_manager.h"

namespace {

constexpr std::string_view music = "ingame_1.mp3";
constexpr std::string_view idleClip = "Dribble";

}

ClubScene::ClubScene()
    : BasicScene("PlayerCenter")
{
    addBackdrop(*this, "Arena-Background.png");
    layout = &make<BasicLayer>("Club.json");
    // The handlers look up the figure only when tapped, so they can be set before showFigure() has
    // made it.
    layout->get<Button>("Button_Dribble").onTap([this] { figure->play(idleClip, true); });
    layout->get<Button>("Button_Shoot").onTap([this] { playOnce("Shoot"); });
    layout->get<Button>("Button_Pass").onTap([this] { playOnce("Pass"); });
    layout->get<Button>("Button_Rename").onTap([this] { rename(); });
    auto& musicBox = layout->get<CheckBox>("CheckBox_Music");
    musicBox.onChange([this](bool on) { switchMusic(on); });
    layout->get<Button>("Button_Town").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    showFigure();
    // Applies the box's initial state, since the handler above is for changes.
    switchMusic(musicBox.checked());
}

void ClubScene::showFigure()
{
    auto& place = layout->get<Widget>("Node_Figure");
    figure = &place.make<Skeleton>("First-Player.json", "First-Player.atlas");
    // Centred across its place: x is 150 when that is 300 wide.
    figure->setPosition(place.size().width / 2, 0);
    figure->play(idleClip, true);
    // A clip from playOnce() doesn't loop, so its end brings the idle one back.
    figure->onEvent([this](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            figure->play(idleClip, true);
    });
}

void ClubScene::playOnce(std::string_view clip)
{
    audio::play("bounce.wav");
    figure->play(clip, false);
}

void ClubScene::rename()
{
    auto& box = layout->get<EditBox>("Edit_Name");
    box.endInput();
    const std::string name(text::trim(box.text()));
    // A name of nothing but spaces is refused too, and label and box stay as they were.
    if (name.empty())
        return audio::play("error.wav");
    setText(layout->get<TextLabel>("Text_Club"), name);
    box.setText("");
    audio::play("success.wav");
}

void ClubScene::switchMusic(bool on)
{
    if (!on)
        audio::stopMusic();
    else if (const auto file = files::fullPath(music))
        audio::playMusic(*file);
}
