/*
 * Registers the shader programs and loads the masks for them. registerShader first adds the
 * programs; once needsReload reports a recreated context, registerShader(true) rebuilds them.
 */
#include "foundation/device/shader.h"

#include <array>
#include <string>

#include "core/log.h"

namespace {

// Each is made from the ".vsh" and the ".fsh" file of its name.
constexpr std::array programFiles{"gray", "sinBrightness", "player_mask", "gray_mask"};

TexturePtr held(std::string_view file)
{
    textures::hold(file);
    return textures::load(file);
}

}

namespace cShader {

void registerShader(bool reload)
{
    if (reload) {
        logging::write("reload shader");
        programs::rebuild();
        return;
    }
    // "gray" becomes the program "shader_gray", which must match the constant in the header.
    for (const std::string file : programFiles)
        programs::add("shader_" + file, file + ".vsh", file + ".fsh");
}

bool needsReload()
{
    return programs::contextWasRecreated();
}

TexturePtr cardMask()
{
    return held("player_mask.png");
}

TexturePtr trainingMask()
{
    return held("TrainMask.png");
}

}
