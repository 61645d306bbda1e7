/*
 * Shows the logo on white for 0.3 s, then replaces all scenes with what
 * sceneLaunchLoaing::create() returns. shown() is set in the constructor, before that call;
 * otherwise create() would return another logo, again and again.
 */
#include "startup/logo_scene.h"

#include "core/files.h"
#include "engine/sprites/sprite.h"
#include "startup/launch_loading.h"

namespace {

constexpr double duration = 0.3; // seconds
constexpr std::string_view logo = "Icon-Fatigue-ip.png";

}

sceneLogo::sceneLogo()
    : Scene("sceneLogo")
{
    shown() = true;
    make<ColourLayer>(Colour{255, 255, 255});
    // Without the picture the white layer stands alone, and the launch goes on all the same.
    if (const auto picture = Sprite::create(logo, From::file)) {
        picture->setPosition(stage::middle());
        add(picture);
    }
    after(duration, [] { stage::replaceAll(sceneLaunchLoaing::create()); });
}

bool& sceneLogo::shown()
{
    static bool shown = false;
    return shown;
}
