// The four looks that the game draws widgets in besides the plain one, and the masks that two of them need.
#pragma once

#include "engine/pictures/program.h"
#include "engine/pictures/texture.h"

namespace cShader {

inline constexpr std::string_view gray = "shader_gray";                   // locked or unavailable
inline constexpr std::string_view sinBrightness = "shader_sinBrightness"; // pulses: selected
inline constexpr std::string_view playerMask = "shader_player_mask";      // cut out by the second texture
inline constexpr std::string_view grayMask = "shader_gray_mask";

// With `reload` the programs are built again in place: whoever uses one keeps it.
void registerShader(bool reload = false);
bool needsReload(); // the graphics context has been recreated

// Loaded when first asked for and kept for the whole run.
TexturePtr cardMask();     // "player_mask.png"
TexturePtr trainingMask(); // "TrainMask.png"

}
