// Where the user enters the game: he picks a server and an account, and starts. Nothing is left of who was
// here before.
#pragma once

#include <functional>

#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"

class LoginScene : public BasicScene {
public:
    LoginScene();

    // What screens of the folders above remember of the user's choices; each is set once, when the game
    // starts.
    struct Hooks {
        struct {
            std::function<void()> resetScroll = [] {}; // ui_scroll_x
        } MainScene;
        struct {
            std::function<void()> initIndex = [] {};
        } PlayerTrialLayer;
        struct {
            std::function<void()> resetPageItemIndex = [] {};
        } PlayerVipTrialLayer;
    };
    static Hooks& hooks();

private:
    void prepareServerLine();
    void prepareAccounts();
    void showServer();
    void showAccount();
    void start();

    BasicLayer* layer; // a child
};
