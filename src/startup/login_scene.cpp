#include "startup/login_scene.h"

#include "engine/button.h"
#include "foundation/backdrop.h"
#include "foundation/chosen_server.h"
#include "foundation/scene_manager.h"
#include "protocol/network.h"
#include "startup/announcement.h"
#include "startup/choose_area.h"

LoginScene::LoginScene()
    : BasicScene("LoginScene")
{
    cNetwork::closeConnection();
    SceneManager::forgetUser();
    addBackdrop(*this, "Login-Background-ip.png");
    auto& layer = make<BasicLayer>("Login.json");
    auto& server = layer.get<TextLabel>("Text_Server");
    const auto showServer = [&server] { server.setText(chosenServer()["name"].text()); };
    showServer();
    server.onTap([this, showServer] { make<cChooseArea>(showServer); });
    layer.get<Button>("Button_Enter").onTap(cNetwork::login);
    requestAnnouncement();
}
