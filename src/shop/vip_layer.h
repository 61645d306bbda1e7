// What each VIP level allows, and how far the user is from the next one.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class VipLayer : public BasicLayer {
public:
    // Its gift button leads to the diamond shop. Whoever has opened it over a screen of his own gives an
    // answer: it says that the shop has opened, so that the screen closes, and the viewer closes with it.
    explicit VipLayer(SceneManager::Answer onShopOpened = {});

    bool showAnew() override; // at the level that he has chosen

private:
    void showProgress();
    void showLevel(int level); // between 1 and the highest
    void openShop();

    const SceneManager::Answer shopOpened;
    ScrollView& privileges;
    int shownLevel = 1;
};
