/*
 * Builds the login screen and decides what a tap on its button does. The constructor first clears
 * what the last user left, then prepares the server line and the accounts, which may log somebody
 * in at once or open a layer for it. The layers don't report an account that was taken: both lines
 * are compared with the current state in each frame and rewritten when it differs. start() goes
 * through the conditions for entering one by one and stops at the first that isn't met.
 */
#include "startup/login_scene.h"

#include "core/credentials.h"
#include "core/messages.h"
#include "core/store.h"
#include "foundation/data/damage.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/backdrop.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "protocol/mode_entries.h"
#include "protocol/network.h"
#include "startup/account/login_manager.h"
#include "startup/account/login_mode_layer.h"
#include "startup/account/manage_layer.h"
#include "startup/account/sdk_login.h"
#include "startup/announcement.h"
#include "startup/choose_area.h"
#include "startup/server_list.h"
#include "startup/services.h"
#include "tutorial/guide_manager.h"
#include <algorithm>
#include <array>

namespace {

constexpr double layoutWidth = 1136;

// One of each package that the way into the town needs.
constexpr std::array neededMessages{"login.LoginReq", "result.ResultInfoPush", "user.UserInfoReq",
    "module.UserModuleInfoReq", "activity.ActivityInfoReq", "task.RewardTaskInfoReq",
    "server_time.ServerTimeReq", "notify.GetNoticeListReq"};

void forgetLastUser()
{
    SceneManager::forgetUser();
    if (!GuideManager::isSection(GuideManager::mode::create)) // else he goes on with his name
        GuideManager::reset();
    sceneShop::isEnterQuizShop() = false;
    LoginManager::setLogin(false);
}

// True even after a failed download, because refreshServerList() then leaves one entry that has
// only a name. canReachServer() catches that one by its missing address.
bool hasServers()
{
    return !global_data::game_servers.empty();
}

bool hasOwnAccounts()
{
    return SdkManager::getLoginChannel() == LoginManager::ownChannel;
}

// Without its address nobody can log in to the chosen server: the list hasn't come.
bool canReachServer()
{
    const Value server = chosenServer();
    if (server.has("ip") && server.has("port"))
        return true;
    // The answer only fetches the list again. The caller gets false in any case, so the user has
    // to tap once more.
    mylib::showAlert(
        "无服务器列表信息,\n是否刷新服务器列表?", {}, [] { sceneLaunchLoaing::refreshServerList(); });
    return false;
}

// Who plays on a server of his own needn't log in first: its settings name his account. Whoever has taken
// another one goes on with that.
bool hasReadyAccount()
{
    // With "anna" in the settings, the account is used if the last user name is empty or "anna";
    // with "ben" it is passed over and stays in the settings.
    const Value account = services::settings()["account"];
    const std::string last = LoginManager::getUserName();
    if (!account || (!last.empty() && last != account["userName"].text()))
        return false;
    // Cleared before the attempt, so a failed login isn't repeated when this scene is opened
    // again; LoginModeLayer comes instead.
    services::settings().set("account", {}); // later he may take another
    return LoginManager::login(account["userName"].text(), account["password"].text())
        == LoginManager::success;
}

void tellOfLostAccounts()
{
    // Asked in any case, though a damaged file takes precedence: its message already tells the
    // user to log in again, which includes the password.
    const bool hasNoPasswords = credentials::takeLoss();
    if (const std::string file = store::takeDamagedFile(); !file.empty())
        mylib::showAlert("本机的账号记录已损坏，请重新登录。\n原文件已另存为" + file);
    else if (hasNoPasswords)
        mylib::showAlert("本机保存的密码已损坏，登录时请重新输入。");
}

// Whether the label has read otherwise.
bool rewrite(Widget& label, std::string_view text)
{
    // This runs in each frame, so an unchanged text is left alone. showServer() also takes the
    // result as the sign that something else is shown.
    if (label.text() == text)
        return false;
    label.setText(text);
    return true;
}

}

// forgetLastUser() has to come before prepareAccounts(): that may log in with the account of the
// settings, and setLogin(false) afterwards would undo it. The alert about lost accounts is put off
// because this scene can't be the running one while it is still being built.
LoginScene::LoginScene()
    : BasicScene("LoginScene")
{
    forgetLastUser();
    addBackdrop(*this, "Login-Background-ip.png");
    layer = &make<BasicLayer>("Login_Menu.json");
    layer->get<Widget>("Image_16").setVisible(game_config::IS_XMAS_VERSION);
    layer->get<Widget>("Button_login").onTap([this] { start(); });
    prepareServerLine();
    prepareAccounts();
    requestAnnouncement();
    after(0, tellOfLostAccounts);
}

void LoginScene::onEnter()
{
    BasicScene::onEnter();
    // One unknown message is enough for the alert. It only warns; the button stays usable.
    if (global_data::takeDamage() || !std::ranges::all_of(neededMessages, messages::isKnown))
        mylib::showAlert("游戏文件损坏，\n请重新安装。");
}

void LoginScene::prepareServerLine()
{
    const auto& prefix = layer->get<Widget>("Label_area");
    auto& name = layer->get<Widget>("Label_area_name");
    name.setAnchor({0, 0.5});
    // The name moves to the left edge of the prefix, whose text showServer() blanks: with the
    // prefix at x = 500 and 80 wide, it starts at 460. This has to be worked out before
    // showServer() is called, while the prefix still has its text.
    name.setPosition(prefix.position().x - prefix.size().width / 2, name.position().y);
    layer->get<Widget>("Label_change_area").onTap([this] {
        if (hasServers() && canReachServer())
            layer->make<cChooseArea>([this] { showServer(); });
    });
    showServer();
    layer->everyFrame([this] { showServer(); });
}

// Whoever was connected has to log in anew when another server is shown.
void LoginScene::showServer()
{
    const Value server = chosenServer();
    const cChooseArea::Status& status = cChooseArea::statusOf(server);
    auto& name = layer->get<TextLabel>("Label_area_name");
    auto& state = layer->get<TextLabel>("Label_area_0");
    // The results are joined with |=, which evaluates both sides, so the name is rewritten even if
    // the prefix has already changed. With || it would be skipped.
    bool isOther = rewrite(layer->get<Widget>("Label_area"), "");
    isOther |= rewrite(name, server["name"].text());
    // Icon and colours depend on the status alone, so they are touched only when its text changes.
    if (rewrite(state, status.str)) {
        cChooseArea::showIcon(layer->get<Image>("Icon_Mei_Server_Status_Yellow"), status);
        state.setColour(status.color);
        name.setColour(status.color);
        isOther = true;
    }
    // A new status text counts as much as a new name. The first call, from the constructor, closes
    // the connection too if the layout's own texts differ.
    if (isOther)
        cNetwork::closeConnection();
}

void LoginScene::prepareAccounts()
{
    auto& button = layer->get<Widget>("Button_13");
    // With a visible width of 1336 the button moves by (1336 - 1136) / 2 = 100 to the right; at
    // 1136 it stays where the layout has it.
    button.setPosition(
        button.position() + Vec2{(stage::visibleSize().width - layoutWidth) / 2, 0}); // at the screen's edge
    button.setVisible(hasOwnAccounts());
    button.onTap([this] {
        if (hasServers())
            make<LoginModeLayer>();
    });
    layer->get<Widget>("Label_account").onTap([this] { make<ManageLayer>(); });
    layer->everyFrame([this] { showAccount(); });

    const std::string lastChannel = LoginManager::getChannel();
    // An account that was saved under another channel is dropped. This has to happen before
    // hasReadyAccount(), which compares the saved user name.
    if (!lastChannel.empty() && lastChannel != SdkManager::getLoginChannel())
        LoginManager::reset();
    // Exactly one way is taken: other channels open their own login, and ours asks for an account
    // only if the settings didn't provide one that works.
    if (!hasOwnAccounts())
        SdkLogin::open();
    else if (!hasReadyAccount())
        make<LoginModeLayer>();
    showAccount();
}

void LoginScene::showAccount()
{
    auto& line = layer->get<Widget>("Label_account");
    rewrite(line, hasOwnAccounts() ? LoginManager::currentCaption() : "");
    // An empty caption hides the line, and with it the way to ManageLayer.
    line.setVisible(!line.text().empty());
}

void LoginScene::start()
{
    if (!hasServers() || !canReachServer())
        return;
    // Other channels check their users themselves, so the conditions below hold for our own
    // accounts only.
    if (!hasOwnAccounts())
        return SdkLogin::start();
    // A name alone isn't enough: it may be remembered from an earlier run, while the constructor
    // has set the login to false.
    if (LoginManager::getUserName().empty() || !LoginManager::isLogin())
        make<LoginModeLayer>();
    else if (LoginManager::isTimeout())
        mylib::showAlert("登录已超时，请重新登录", [this] { make<LoginModeLayer>(); });
    else
        LoginManager::enterGame();
}
