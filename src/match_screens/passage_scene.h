// The empty scene through which matches are entered and left. While the screen is dark, the images of the
// side that is left are given up: menus and the court have no room for each other's.
#pragma once

#include <memory>

#include "engine/stage/stage.h"

class PassageScene : public Scene {
public:
    explicit PassageScene(std::shared_ptr<Scene> next);
    void onTransitionFinish() override;

private:
    void goOn();

    std::shared_ptr<Scene> next; // until it is shown
};
