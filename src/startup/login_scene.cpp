#include "startup/login_scene.h"

#include "foundation/backdrop.h"
#include "engine/button.h"
#include "foundation/chosen_server.h"
#include "foundation/scene_manager.h"
#include "protocol/network.h"

LoginScene::LoginScene()
    : BasicScene("LoginScene")
{
    cNetwork::closeConnection();
    SceneManager::forgetUser();
    addBackdrop(*this, "Login-Background-ip.png");
    auto& layer = make<BasicLayer>("Login.json");
    setText(layer.get<TextLabel>("Text_Server"), chosenServer()["name"].text());
    layer.get<Button>("Button_Enter").onTap(cNetwork::login);
}
