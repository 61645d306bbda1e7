// A draft of a popup in which a player is given energy: its rows and his name are examples, and nothing is
// sent.
#pragma once

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class PlayerCenterTiliRecover : public BasicLayer {
public:
    explicit PlayerCenterTiliRecover(SceneManager::Answer closed = {}); // called when it has closed
    bool showAnew() override { return true; }                           // its rows are examples
};
