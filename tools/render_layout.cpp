// Draws a layout of the built asset package into a PNG, so that its author sees it:
// render_layout NAME.json OUT.png [WIDTHxHEIGHT]
#include <cstdio>
#include <exception>
#include <iostream>
#include <memory>

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "render.h"

namespace {

constexpr const char* background = "First-Background.png";

void centre(Node& node, Node& on)
{
    const Size size = node.size();
    const Vec2 anchor = node.anchor(),
               middle = stage::visibleOrigin() + Vec2{on.size().width / 2, on.size().height / 2};
    node.setPosition(middle.x + (anchor.x - 0.5) * size.width, middle.y + (anchor.y - 0.5) * size.height);
}

std::shared_ptr<Scene> sceneWith(const std::shared_ptr<Widget>& layout)
{
    auto scene = std::make_shared<Scene>("layout");
    if (const auto picture = Sprite::create(background)) {
        scene->add(picture);
        centre(*picture, *scene);
    }
    scene->add(layout);
    centre(*layout, *scene);
    return scene;
}

}

int main(int count, char** arguments)
{
    stage::Settings settings{.headless = true};
    if (count < 3
        || (count > 3 && std::sscanf(arguments[3], "%dx%d", &settings.width, &settings.height) != 2)) {
        std::cerr << "usage: render_layout NAME.json OUT.png [WIDTHxHEIGHT]\n";
        return 2;
    }
    try {
        render::openPackage("render_layout");
        stage::open(settings);
        const std::shared_ptr<Widget> layout = layouts::load(arguments[1]);
        if (layout)
            render::savePicture(sceneWith(layout), arguments[2]);
        else
            std::cerr << "the asset package has no layout " << arguments[1] << '\n';
        stage::close();
        return layout ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
