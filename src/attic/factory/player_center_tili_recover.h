// A draft of a popup in which a player is given energy: its rows and his name are examples, and nothing is
// sent.
#pragma once

#include "foundation/basic_layer.h"
#include "foundation/scene_manager.h"

class PlayerCenterTiliRecover : public BasicLayer {
public:
    explicit PlayerCenterTiliRecover(SceneManager::Answer closed = {}); // called when it has closed
    bool showAnew() override { return true; }                           // its rows are examples
};
