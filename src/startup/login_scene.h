// Where the user enters the game: he picks a server and an account, and starts. Nothing is left of who was
// here before.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"

class LoginScene : public BasicScene {
public:
    LoginScene();
    void onEnter() override;

private:
    void prepareServerLine();
    void prepareAccounts();
    void showServer();
    void showAccount();
    void start();

    BasicLayer* layer; // a child
};
