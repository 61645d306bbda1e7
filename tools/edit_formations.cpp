// Draws the set plays of the match in a window, and saves them as "preset-tactics.txt". From there a play can
// be copied into assets/tables/off_*.json.
#include <exception>
#include <iostream>

#include "engine/stage.h"
#include "formations/formation_editor.h"
#include "render.h"

int main()
{
    try {
        render::openPackage("edit_formations");
        stage::open(
            {.width = 1280, .height = 960, .title = "Set plays", .designWidth = 2048, .designHeight = 1536});
        stage::replace(std::make_shared<cFormationEditor>());
        stage::run();
        stage::close();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
