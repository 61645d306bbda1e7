// The players' dormitory, on whose floor the roster and the screens that take its place stand.
#pragma once

#include <string_view>

#include "foundation/basic_scene.h"

class PlayerCenterMainLayer;

class PlayerCenterScene : public BasicScene {
public:
    PlayerCenterScene();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    PlayerCenterMainLayer* roster() const; // none while players drink
};
