// Where the user enters the game. Nothing is left of who was here before.
#pragma once

#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"

class LoginScene : public BasicScene {
public:
    LoginScene();
};
