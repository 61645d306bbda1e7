// The players' dormitory, on whose floor the roster and the screens that take its place stand.
#pragma once

#include "foundation/screens/basic_scene.h"

class PlayerCenterMainLayer;

class PlayerCenterScene : public BasicScene {
public:
    PlayerCenterScene();

    bool showAnew() override { return true; } // what stands on the floor sees to itself
    void onEnter() override;

private:
    PlayerCenterMainLayer* roster() const; // none while players drink
};
