// Draws the set plays of the match in a window, and saves them where they come from. One file holds the plays
// of an offence; without one, new plays go into "preset-tactics.txt" in the folder from which it is called.
//
//     edit_formations assets/tables/off_triangle.json
#include <exception>
#include <filesystem>
#include <iostream>

#include "engine/stage/stage.h"
#include "formations/formation_editor.h"
#include "render.h"

int main(int count, char** words)
{
    try {
        const std::string file = std::filesystem::absolute(count > 1 ? words[1] : "preset-tactics.txt");
        render::openPackage("edit_formations");
        stage::open(
            {.width = 1280, .height = 960, .title = "Set plays", .designWidth = 2048, .designHeight = 1536});
        stage::replace(std::make_shared<cFormationEditor>(file));
        stage::run();
        stage::close();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
