#include "foundation/scenes/scene_manager.h"

#include <map>
#include <ranges>
#include <string>
#include <vector>

#include "core/log.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/native.h"
#include "foundation/scenes/renewal.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/told_anew.h"
#include "foundation/user/user_data.h"

namespace {

using namespace SceneManager;

// What a screen needs to know before it can be shown, in the order in which it is asked for.
const std::map<scene_mode, std::vector<std::string_view>> requestsBefore{
    {scene_mode::player_cover,
        {"role.RoleInfoReq", "skill.SkillInfoReq", "team.TeamInfoReq", "item.ItemInfoReq",
            "user.GetEastWestMvpInfoReq", "equip.EquipInfoReq", "item.PracticeInfoReq"}},
    {scene_mode::main,
        {"user.UserInfoReq", "module.UserModuleInfoReq", "activity.ActivityInfoReq", "task.RewardTaskInfoReq",
            "server_time.ServerTimeReq"}},
    {scene_mode::time_card, {"limitcard.CardInfoReq"}},
};

struct Registry {
    std::map<scene_mode, SceneMaker> scenes;
    std::map<std::string, LayerMaker, std::less<>> layers;
};

Registry& registry()
{
    static Registry& registry = *new Registry;
    return registry;
}

bool isMatch(const std::shared_ptr<Scene>& scene)
{
    return scene && scene->name() == matchScene;
}

// The first request that fails ends the row.
bool fetchFor(scene_mode mode)
{
    const auto found = requestsBefore.find(mode);
    if (found == requestsBefore.end())
        return true;
    for (const std::string_view request : found->second)
        if (!sendMessage(request))
            return false;
    return true;
}

// The notices are asked for once a login; the town needs them, but asks for the rest even without them.
bool fetchForTown()
{
    const bool noticed = getKeepData("GetNoticeListRes") || sendMessage("notify.GetNoticeListReq");
    return fetchFor(scene_mode::main) && noticed;
}

// The town couldn't be entered. What the user has been told of the reason since he asked for it still stands
// there.
void returnToLogin(int lastAlertBefore)
{
    const std::shared_ptr<Scene> left = stage::runningScene();
    tranforScene(scene_mode::login, {}, {}, true);
    if (left && left != stage::runningScene())
        cAlertLayer::moveAlerts(*left, *stage::runningScene(), lastAlertBefore);
}

// This edition doesn't have all screens, or not yet. The tutorial's hand may have led the user there: it lets
// go, so that he can do something else.
void tellThatItIsShut(const std::string& screen)
{
    logging::write("There is no screen for " + screen);
    hooks().removeGuide();
    mylib::showAlert("功能暂未开放");
}

bool isShut(scene_mode mode)
{
    return mode == scene_mode::military || !registry().scenes.contains(mode);
}

// A match, and what comes before the town: nothing of it could be made anew.
bool isMadeOnce(scene_mode mode)
{
    return mode == scene_mode::battle || mode == scene_mode::login || mode == scene_mode::pick_name
        || mode == scene_mode::choose_team;
}

std::shared_ptr<BasicScene> open(scene_mode mode, const Value& first, const Value& second)
{
    if (mode == scene_mode::pve_SANGUO && !hooks().isModeUnLock(unlock_ids::sanguo))
        return nullptr; // the gate has said why
    if (mode != scene_mode::main && !fetchFor(mode))
        return nullptr;
    const auto make = [=] { return registry().scenes.at(mode)(first, second); };
    return isMadeOnce(mode) ? make() : std::dynamic_pointer_cast<BasicScene>(renewal::make(make));
}

// The distribution channel wants to know who plays where.
void tellChannel()
{
    const std::string channel = SdkManager::getLoginChannel();
    const Value user = kept::userInfo();
    const std::string id = mylib::showInt64(user["user_id"].text());
    if (channel == "velmor")
        hooks().reportVelmorUser();
    else if (channel == "pps")
        bridge::call(
            native::androidChannel, "setPPSEnterGame", Value::list({chosenServer()["serverid"].text(), id}));
    else if (channel == "2324")
        bridge::call(native::androidChannel, "setExtData",
            Value::list({id + "," + cUserData::user().user_name + "," + user["level"].text("1") + ","
                + chosenServer()["name"].text()}));
}

// What a new screen sets off besides being shown.
void created(scene_mode mode)
{
    const bool followsMatch = mode != scene_mode::battle && isMatch(stage::runningScene());
    if (mode == scene_mode::main || followsMatch) // a match has music of its own, or none
        soundManager::playMainBGMusic();
    if (mode == scene_mode::main) {
        if (state().ENTER_MAIIN_TIMES == 1)
            tellChannel();
        ++state().ENTER_MAIIN_TIMES;
    }
    if (mode == scene_mode::choose_team && SdkManager::getLoginChannel() == "pps")
        bridge::call(
            native::androidChannel, "setPPScreateRole", Value::list({chosenServer()["serverid"].text()}));
}

// Matches are entered and left by way of a passage.
std::shared_ptr<Scene> wayTo(scene_mode mode, const std::shared_ptr<Scene>& screen)
{
    if (mode != scene_mode::battle && !isMatch(stage::runningScene()))
        return screen;
    std::shared_ptr<Scene> passage = hooks().passage(screen);
    if (mode == scene_mode::battle)
        passage->setName(matchScene);
    return passage;
}

void show(const std::shared_ptr<Scene>& scene, bool overRunning, bool noFade)
{
    state().last_scene = state().cur_scene;
    state().cur_scene = scene;
    const double fade = noFade ? 0 : stage::usualFade;
    if (overRunning)
        stage::push(scene, fade);
    else
        stage::replaceAll(scene, fade); // nobody goes back to what lies below any more
}

// The screen couldn't be made: its layout is damaged, say. The user stays where he is. But a loader may cover
// the scene that leads to the town, and without the login there is nowhere to go.
void tellThatItFailed(scene_mode mode, int lastAlertBefore)
{
    if (mode == scene_mode::login)
        return endGame("游戏文件损坏，\n请重新安装。");
    if (mode == scene_mode::main)
        returnToLogin(lastAlertBefore);
    if (!cAlertLayer::isOpen())
        mylib::showAlert("这个界面打不开，\n请稍后再试。");
}

// A screen that fails keeps nobody else from the news.
void tell(const std::weak_ptr<Screen>& module, const std::function<void(Screen&)>& news)
{
    if (const auto screen = module.lock())
        errors::guard("screen", [&] { renewal::hear(*screen, [&] { news(*screen); }); });
}

}

namespace SceneManager {

State& state()
{
    static State& state = *new State;
    return state;
}

Hooks& hooks()
{
    static Hooks& hooks = *new Hooks;
    return hooks;
}

void reset()
{
    state().scheduleId.cancel();
    state() = {};
    forgetData();
    renewal::reset();
}

void forgetScreens()
{
    registry() = {};
}

void registerScene(scene_mode mode, SceneMaker create)
{
    registry().scenes[mode] = std::move(create);
}

void registerLayer(std::string_view name, LayerMaker create)
{
    registry().layers[std::string(name)] = std::move(create);
}

std::vector<scene_mode> registeredScenes()
{
    const auto modes = std::views::keys(registry().scenes);
    return {modes.begin(), modes.end()};
}

std::vector<std::string> registeredLayers()
{
    const auto names = std::views::keys(registry().layers);
    return {names.begin(), names.end()};
}

void tranforScene(scene_mode mode, const Value& first, const Value& second, bool noFade)
{
    if (isShut(mode)) {
        if (mode != scene_mode::main && isMatch(stage::runningScene()))
            tranforScene(scene_mode::main); // nobody stays in a match that is over
        return tellThatItIsShut("scene " + std::to_string(int(mode)));
    }
    state().cur_mode = mode;
    if (!state().scheduleId.active())
        state().scheduleId = timers::every(1, updateTime);
    const int lastAlert = cAlertLayer::newestAlert();
    if (mode == scene_mode::main && !fetchForTown())
        return returnToLogin(lastAlert);
    std::shared_ptr<BasicScene> screen;
    const std::string name = "scene " + std::to_string(int(mode));
    if (!errors::guard(name, [&] { screen = open(mode, first, second); }))
        tellThatItFailed(mode, lastAlert);
    if (screen) {
        logging::write("opens " + name);
        state().cur_scene_module = screen;
        created(mode);
        const bool isOtherShop = mode == scene_mode::shop && first.integer() != 0;
        show(wayTo(mode, screen), isOtherShop, noFade);
        // The user comes back from such a shop to what lies open below it.
        if (!isOtherShop) {
            state().cur_layer.reset();
            state().cur_layer_module.reset();
        }
    }
    hooks().forgetGuideLayer();
}

void pushScene(std::shared_ptr<Scene> scene)
{
    state().last_scene = state().cur_scene;
    state().cur_scene = scene;
    stage::push(std::move(scene));
}

void popScene()
{
    if (!stage::pop())
        return;
    // Whatever has been asked for since the other scene came: the one that is shown again is current.
    const std::shared_ptr<Scene> shown = stage::runningScene();
    state().cur_scene = shown;
    state().last_scene.reset();
    state().cur_scene_module = std::dynamic_pointer_cast<Screen>(shown);
}

void endGame(std::string_view why)
{
    show(std::make_shared<Scene>(), false, true);
    mylib::showAlert(why, stage::quit);
}

std::shared_ptr<Scene> getCurScene()
{
    const auto scene = state().cur_scene.lock();
    return isMatch(scene) ? stage::runningScene() : scene;
}

std::shared_ptr<Scene> shownScene()
{
    const auto scene = getCurScene();
    return scene ? scene : stage::runningScene();
}

std::shared_ptr<Node> createLayer(std::string_view name, const Value& argument, const Answer& answer)
{
    const auto found = registry().layers.find(name);
    if (found == registry().layers.end()) {
        logging::write("There is no layer " + std::string(name));
        return nullptr;
    }
    std::shared_ptr<Node> layer;
    if (errors::guard(name, [&] { layer = found->second(argument, answer); }))
        logging::write("opens layer " + std::string(name));
    return layer;
}

std::shared_ptr<Node> openLayer(std::string_view name, const Value& argument, const Answer& answer, int z)
{
    if (!registry().layers.contains(name)) {
        tellThatItIsShut("layer " + std::string(name));
        return nullptr;
    }
    return openLayer([=, name = std::string(name)] { return createLayer(name, argument, answer); }, z);
}

std::shared_ptr<Node> openLayer(const std::function<std::shared_ptr<Node>()>& make, std::optional<int> z)
{
    std::shared_ptr<Node> layer = renewal::make(make);
    if (layer && (z || layer->z() == 0))
        layer->setZ(z.value_or(heights::usual()));
    stage::runningScene()->add(layer);
    return layer;
}

void addLayerClass(std::string_view name, const Value& argument, int z)
{
    removeCurLayer();
    if (!registry().layers.contains(name))
        return tellThatItIsShut("layer " + std::string(name));
    const auto make = [=, name = std::string(name)] { return createLayer(name, argument); };
    if (const auto layer = renewal::make(make))
        addLayer(layer, z);
}

void addLayer(std::shared_ptr<Node> layer, int z)
{
    removeCurLayer();
    state().cur_layer = layer;
    state().cur_layer_module = std::dynamic_pointer_cast<Screen>(layer);
    if (const auto scene = shownScene())
        scene->add(std::move(layer), z);
}

void removeCurLayer()
{
    const auto layer = state().cur_layer.lock();
    state().cur_layer.reset();
    state().cur_layer_module.reset();
    if (layer)
        layer->removeSelf();
}

void forgetUser()
{
    forgetData();
    told_anew::forget();
    cUserData::reset();
}

void notifyUpdateUI(std::string_view event, const Value& data)
{
    if (event == "new_bg_event" && data.truth() && state().cur_mode != scene_mode::login)
        mylib::showAlert("装备仓库满了。\n为了避免后续装备被丢弃，\n赶紧处理一下吧。");
    const auto news = [&](Screen& screen) { screen.updateUI(event, data); };
    tell(state().cur_scene_module, news);
    tell(state().cur_layer_module, news); // the scene may have changed it
    for (const std::shared_ptr<Node>& popup : renewal::popups())
        if (popup->onStage() && popup != state().cur_layer.lock())
            tell(std::dynamic_pointer_cast<Screen>(popup), news);
    hooks().updateGuide(event, data);
}

void updateTime()
{
    const auto tick = [](Screen& screen) { screen.updateTime(); };
    tell(state().cur_layer_module, tick);
    tell(state().cur_scene_module, tick);
}

bool sendMessage(std::string_view name, const Value& fields)
{
    return hooks().send(name, fields);
}

}
