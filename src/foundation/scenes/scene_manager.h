// Changes screens, and tells those that are shown of news.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "core/value.h"
#include "engine/stage/timers.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "foundation/screens/heights.h"
#include "foundation/user/replies.h"

enum class scene_mode {
    battle = 1,
    player_cover = 2,
    main = 3,
    east_west = 4,
    pve_JRV = 5,
    scout = 6,
    pve_SANGUO = 7,
    pvp = 8,
    equip = 9,
    skill = 10,
    props = 11,
    power_up = 12,
    tactics = 13,
    login = 14,
    pick_name = 15,
    shop = 16,
    military = 17,
    choose_team = 18,
    player_trial = 19,
    backtoback = 20,
    league = 21,
    GodMysical = 22,
    illustration = 23,
    time_card = 24,
    guild = 25,
    noGuild = 26
};

namespace SceneManager {

// The scene in which matches are played, and the event by which it hears what its match has brought.
inline constexpr std::string_view matchScene = "sceneGame", matchSettled = "matchSettled";

// --- the screens there are. Their folders register them when the game starts, so that everybody can open
// them, folders further down too:
//
//     SceneManager::registerScene<PropsScene>(scene_mode::props);
//     SceneManager::registerLayer<MailLayer>("mail_layer");
//
// Where a screen isn't registered yet the user reads that it will open later.
//
// The class is made with what its constructor takes: for a scene both parameters, the first or none; for a
// layer the argument, the answer, both or none. A layer may be registered as a scene: it then stands on one.
using Answer = std::function<void(const Value&)>; // what a popup tells the screen that has opened it
using SceneMaker = std::function<std::shared_ptr<BasicScene>(const Value& first, const Value& second)>;
using LayerMaker = std::function<std::shared_ptr<Node>(const Value& argument, const Answer& answer)>;
void registerScene(scene_mode mode, SceneMaker create);
void registerLayer(std::string_view name, LayerMaker create);
template <class Kind> void registerScene(scene_mode mode);
template <class Kind> void registerLayer(std::string_view name);
void forgetScreens(); // before they are registered anew
std::vector<scene_mode> registeredScenes();
std::vector<std::string> registeredLayers();

// --- scenes. The requests that a screen needs are sent first. When one fails, or the screen itself can't be
// made, the user is told and the running scene stays; only for the town he goes back to the login.
void tranforScene(scene_mode mode, const Value& first = {}, const Value& second = {}, bool noFade = false);
void endGame(std::string_view why);           // when the user has read it
void pushScene(std::shared_ptr<Scene> scene); // over the running one, whose screen still hears of news
void popScene();
std::shared_ptr<Scene> getCurScene(); // none before the first one
std::shared_ptr<Scene> shownScene();  // the same, or before the first one whatever runs

// --- popups. Any number may lie over each other:
//
//     SceneManager::openLayer("vip_shop", true, [this](const Value&) { showTickets(); });
//
// Who knows the class opens it with what its constructor takes: SceneManager::openLayer<GoodsLayer>(goods).
// In either case it is kept true (foundation/scenes/renewal.h): what it shows it reads itself, so its
// arguments say only what it is about. While it is open it hears of news, too.
std::shared_ptr<Node> openLayer(std::string_view name, const Value& argument = {}, const Answer& answer = {},
    int z = heights::usual()); // over the running scene; none when it can't be made
template <class Kind, class... Arguments> std::shared_ptr<Kind> openLayer(const Arguments&... arguments);
std::shared_ptr<Node> openLayer(const std::function<std::shared_ptr<Node>()>& make,
    std::optional<int> z = {}); // or the layer's own, if it has one
// To be added elsewhere, or unasked: when nobody has registered it, the user hears nothing.
std::shared_ptr<Node> createLayer(
    std::string_view name, const Value& argument = {}, const Answer& answer = {});

// --- the current layer: the one that hears of news beside the scene. A new one closes the old.
void addLayerClass(std::string_view name, const Value& argument = {}, int z = 0); // is kept true
// Hears of news if it is a screen, and has to keep itself true.
void addLayer(std::shared_ptr<Node> layer, int z = 0);
void removeCurLayer();

// The user has left: the next one must not see what this one had. A screen that is still fading out then
// writes into a record that nobody reads any more.
void forgetUser();

void updateTime(); // called every second, for the layer first and then for the scene

struct State {
    std::optional<scene_mode> cur_mode; // the scene that was asked for last, even if it couldn't be shown
    std::weak_ptr<Scene> cur_scene, last_scene;
    std::weak_ptr<Screen> cur_scene_module;
    std::weak_ptr<Node> cur_layer;
    std::weak_ptr<Screen> cur_layer_module;
    TimerHandle scheduleId;
    int ENTER_MAIIN_TIMES = 1;
};
State& state();
void reset(); // as when the game starts; what is registered stays

// What folders above this one do for it; each is set once, when the game starts.
struct Hooks {
    std::function<bool(std::string_view message, const Value& fields)> send
        = [](std::string_view, const Value&) { return false; };
    // The match scene comes and goes by way of an empty scene, which is made here and then shows the other.
    std::function<std::shared_ptr<Scene>(const std::shared_ptr<Scene>& next)> passage
        = [](const std::shared_ptr<Scene>& next) { return next; };
    std::function<bool(int unlock)> isModeUnLock = [](int) { return true; }; // false: the user was told why
    std::function<void()> reportVelmorUser = [] {};
    // The tutorial's overlay, while there is one.
    std::function<void(std::string_view event, const Value& data)> updateGuide
        = [](std::string_view, const Value&) {};
    std::function<void()> forgetGuideLayer = [] {};
    std::function<void()> removeGuide = [] {};
    std::function<std::shared_ptr<Node>()> guideLayer = []() -> std::shared_ptr<Node> { return nullptr; };
    // This screen, beneath the hand, is about to be made anew. What this answers is called when it is there:
    // if the tutorial hasn't begun to point again by then, it goes on as before.
    std::function<std::function<void()>(const Node& screen)> rewindGuide = [](const Node&) { return [] {}; };
};
Hooks& hooks();

// A text may be gone when the layer is made anew.
template <class Argument> Argument held(const Argument& argument)
{
    return argument;
}
inline std::string held(std::string_view text)
{
    return std::string(text);
}
inline std::string held(const char* text)
{
    return text;
}

template <class Kind, class... Arguments> std::shared_ptr<Kind> openLayer(const Arguments&... arguments)
{
    return std::static_pointer_cast<Kind>(openLayer(
        [... kept = held(arguments)]() -> std::shared_ptr<Node> { return std::make_shared<Kind>(kept...); }));
}

template <class Kind> void registerScene(scene_mode mode)
{
    const auto make = [](const Value& first, const Value& second) {
        if constexpr (std::is_constructible_v<Kind, Value, Value>)
            return std::make_shared<Kind>(first, second);
        else if constexpr (std::is_constructible_v<Kind, Value>)
            return std::make_shared<Kind>(first);
        else
            return std::make_shared<Kind>();
    };
    registerScene(mode, [make](const Value& first, const Value& second) -> std::shared_ptr<BasicScene> {
        if constexpr (std::is_base_of_v<BasicScene, Kind>)
            return make(first, second);
        else
            return std::make_shared<BasicScene>(make(first, second));
    });
}

template <class Kind> void registerLayer(std::string_view name)
{
    registerLayer(name, [](const Value& argument, const Answer& answer) -> std::shared_ptr<Node> {
        if constexpr (std::is_constructible_v<Kind, Value, Answer>)
            return std::make_shared<Kind>(argument, answer);
        else if constexpr (std::is_constructible_v<Kind, Value>)
            return std::make_shared<Kind>(argument);
        else if constexpr (std::is_constructible_v<Kind, Answer>)
            return std::make_shared<Kind>(answer);
        else
            return std::make_shared<Kind>();
    });
}

}
