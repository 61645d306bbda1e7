// The forms in which the user makes an account of his own, or binds the guest's account that he plays with to
// one: by e-mail, or by a text message to his phone.
#pragma once

#include <memory>

#include "engine/stage/node.h"
#include "foundation/device/game_config.h"

namespace register_layer {

enum class Mode { registers, binds }; // 0 and 1 for the screens that open it by name

// Accounts go by phone numbers.
inline bool lock = game_config::targetPlatform == game_config::Platform::android;

std::shared_ptr<Node> create(Mode mode, std::weak_ptr<Node> opener = {});

}
