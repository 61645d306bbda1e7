// What the servers answer to a login, and what ends a user's stay.
#include "core/bridge.h"
#include "core/files.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/user_data.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/login.h"
#include "protocol/session.h"

namespace dispatcher {

namespace {

constexpr int clientTooOld = 10;
constexpr int beginSection = 0; // of the tutorial

// Looks for a part of the name, so game_token is hidden as well as token.
bool isSecret(std::string_view field)
{
    return field.find("token") != std::string_view::npos;
}

void logFields(const Reply& reply)
{
    for (const auto& [name, value] : reply.fields.fields())
        DEBUG_LOG("%s: %s", {name, isSecret(name) ? "(secret)" : value.text()});
}

// The next start then checks the assets anew.
void askForNewClient()
{
    const std::string manifest = cNetwork::hooks().assetsDownLoad.manifestFile();
    if (!manifest.empty())
        files::remove(manifest);
    mylib::showAlert("客户端不是最新版本，\n请更新客户端版本", [] { cTools::exitGame_android(); });
}

// Result 0 is silent. 10 leads to the request for a newer client; with any other, say 7, the user
// reads the error's text and a 7 on the line below.
void tellRefusal(const Reply& reply)
{
    const int result = reply["result"].integer();
    if (result == clientTooOld)
        askForNewClient();
    else if (result != 0)
        mylib::showAlert(errorText(result) + "\n" + std::to_string(result));
}

void takeGameServer(const Reply& reply)
{
    // loginGameServer connects to what is stored here. A field that the reply lacks leaves the
    // stored one as it is.
    cUserData::User& user = cUserData::user();
    if (reply.fields.has("game_ip"))
        user.game_server_ip = reply["game_ip"].text();
    if (reply.fields.has("game_port"))
        user.game_server_port = reply["game_port"];
}

// Even a refused login goes on when it brings a token.
bool goToGameServer(const Reply& reply)
{
    if (!reply.fields.has("game_token"))
        return false;
    // Stored before loginGameServer runs, which sends the token from the user's data.
    cUserData::user().user_token = reply["game_token"].text();
    cUserData::initFlag();
    cNetwork::loginGameServer();
    return true;
}

void enter(const Reply& reply)
{
    // loginGameServer carries this flag over into its fresh session, and nextMessage takes nothing
    // from the connection while it is false.
    cNetwork::session().authenticated = true;
    // The result is text here, not a number as in login.LoginRes. Whatever is neither of the two
    // names below counts as a user who still has to play the demo match or pick a name.
    const std::string result = reply["result"].text();
    if (result == "kEnterGame")
        cNetwork::connect2GameServerSuccessfully();
    else if (result == "kCreateTeam")
        SceneManager::tranforScene(scene_mode::choose_team);
    else if (cNetwork::hooks().GuideManager.isSection(beginSection))
        cNetwork::hooks().GuideManager.openDemoMatch();
    else
        SceneManager::tranforScene(scene_mode::pick_name);
}

// keepForLater dispatches this message at once, so the next takesBack already sends the new token.
void takeToken(const Reply& reply)
{
    cUserData::user().user_token = reply["game_token"].text();
}

void leave()
{
    SceneManager::tranforScene(scene_mode::login);
    if (game_config::targetPlatform == game_config::Platform::android
        && SdkManager::getLoginChannel() != "plon")
        bridge::call(native::androidChannel, "setLogin", Value::list({false}));
}

// The account has logged in elsewhere.
void tellOffline(const Reply& reply)
{
    // A notice without result_id changes nothing.
    if (reply.fields.has("result_id"))
        mylib::showAlert("您已经在别处登录", leave);
}

}

Branches loginBranches()
{
    // login.ReLoginGameRes needs no steps, as takesBack goes by the reply's name alone.
    return {
        {"login.LoginRes", {logFields, tellRefusal, takeGameServer}, goToGameServer},
        {"login.LoginGameRes", {enter}},
        {"login.ReLoginGameRes", {}},
        {"login.UpdateGameToken", {takeToken}},
        {"login.OfflineNotify", {tellOffline}},
        {"team.CreateTeamRes",
            {whenAwaited([](const Reply&) { cNetwork::connect2GameServerSuccessfully(); })}},
        {"user.CreatePlayerRes", {}},
    };
}

}
