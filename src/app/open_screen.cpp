/*
 * Drives the game frame by frame until a wanted screen stands, and turns one that doesn't come
 * into an exception with the text of the alert, if there is one. A name is looked for among the
 * registered scenes first, then among the registered popups; app::enter and app::openPopup know
 * the ways there. Scenes are judged by whether the running scene has changed, popups by what
 * openPopup answers.
 */
#include "app/open_screen.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>

#include "app/ways_in.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_label.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"

namespace {

constexpr int patience = 10'000; // frames of a millisecond; background work takes real time

// By their ids, from 1.
constexpr std::array<std::string_view, 26> sceneNames{"battle", "player_cover", "main", "east_west",
    "pve_JRV", "scout", "pve_SANGUO", "pvp", "equip", "skill", "props", "power_up", "tactics", "login",
    "pick_name", "shop", "military", "choose_team", "player_trial", "backtoback", "league", "GodMysical",
    "illustration", "time_card", "guild", "noGuild"};

// Ids start at 1 and the table at 0, so id 3 reads index 2, "main". For an id past the table, and
// for 0, which wraps to a huge index, at() throws std::out_of_range.
std::string nameOf(scene_mode mode)
{
    return std::string(sceneNames.at(std::size_t(mode) - 1));
}

[[noreturn]] void fail(std::string_view screen)
{
    const auto* const alert = stage::runningScene()->find<TextLabel>("Mention_Text");
    throw std::runtime_error(std::string(screen) + " doesn't open. "
        + (alert ? "The user is told: " + alert->text() : "CLUB_LOG=1 shows the game's log."));
}

void waitFor(std::string_view screen, const std::function<bool()>& isThere)
{
    for (int frame = 0; !isThere(); ++frame) {
        // An open alert ends the wait at once instead of after 10,000 frames, so that fail can
        // still quote it.
        if (frame == patience || cAlertLayer::isOpen())
            fail(screen);
        stage::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

bool showsTown()
{
    return SceneManager::state().cur_mode == scene_mode::main
        && stage::runningScene() == SceneManager::getCurScene() && !stage::fading();
}

std::string known()
{
    std::string names = "Scenes:";
    for (const scene_mode mode : SceneManager::registeredScenes())
        names += " " + nameOf(mode) + " (" + std::to_string(int(mode)) + ")";
    names += "\nPopups:";
    for (const std::string& layer : SceneManager::registeredLayers())
        names += " " + layer;
    return names;
}

}

void app::enterTown()
{
    waitFor(
        "The login", [] { return stage::runningScene()->find<Button>("Button_login") && !stage::fading(); });
    stage::runningScene()->get<Button>("Button_login").tap();
    waitFor("The town", showsTown);
    SceneManager::removeCurLayer(); // the list of events, which he sees first
}

void app::openScreen(std::string_view name, const Value& first, const Value& second)
{
    for (const scene_mode mode : SceneManager::registeredScenes()) {
        // Either spelling will do: "main" or "3".
        if (name != nameOf(mode) && name != std::to_string(int(mode)))
            continue;
        const auto before = stage::runningScene();
        first.isNone() ? enter(mode) : SceneManager::tranforScene(mode, first, second);
        if (stage::runningScene() == before)
            fail(name);
        return;
    }
    // Checked before anything is opened, so a mistyped name gets the list of what there is and not
    // a failed popup.
    const auto layers = SceneManager::registeredLayers();
    if (std::ranges::find(layers, name) == layers.end())
        throw std::runtime_error("There is no screen \"" + std::string(name) + "\".\n" + known());
    if (!openPopup(name, first))
        fail(name);
}
