// The town, until its buildings open their doors: who the user is, and the news from the server.
#pragma once

#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"

class TownScene : public BasicScene {
public:
    TownScene();
    void onTransitionFinish() override;

private:
    void showUser();
    void showItems();
    void signIn();

    BasicLayer* layer; // a child
};
