// Draws a layout of the built asset package into a PNG, so that its author sees it, its lists filled with
// rows of other layouts if he likes: render_layout NAME.json OUT.png [WIDTHxHEIGHT]
// [LIST=ROW.json,COUNT[,ABREAST]]...
#include <cstdio>
#include <exception>
#include <iostream>
#include <memory>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/widgets/scroll_view.h"
#include "render.h"

namespace {

// Shows one layout in the middle of the stage, over the background if that picture can be had. The
// lists named on the command line are filled first, in their order, with rows that are layouts of
// the package themselves. An argument of the wrong form throws, and no picture is saved then.
constexpr const char* background = "First-Background.png";
constexpr double rowGap = 4;

void centre(Node& node, Node& on)
{
    const Size size = node.size();
    const Vec2 anchor = node.anchor(),
               middle = stage::visibleOrigin() + Vec2{on.size().width / 2, on.size().height / 2};
    // A position is where the anchor goes, so other anchors than the middle need a shift: a node
    // 200 wide with anchor 0 is put 100 left of the middle.
    node.setPosition(middle.x + (anchor.x - 0.5) * size.width, middle.y + (anchor.y - 0.5) * size.height);
}

// "ScrollView_Mail=Mail_Row.json,12"
void fillList(Widget& layout, std::string_view wanted)
{
    const auto parts = text::split(wanted, "=");
    const auto rows = text::split(parts.back(), ",");
    if (parts.size() != 2 || rows.size() < 2)
        throw std::runtime_error("expected LIST=ROW.json,COUNT[,ABREAST], not " + std::string(wanted));
    auto& list = layout.get<ScrollView>(parts[0]);
    // A count of zero or less adds no row, and the list is merely lined up.
    for (int n = Value(rows[1]).integer(); n > 0; --n)
        list.add(layouts::get(rows[0]));
    list.lineUp(rowGap, rows.size() > 2 ? Value(rows[2]).integer() : 1);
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
    // A third argument that begins like LIST=... isn't a size: the stage then keeps its default
    // size, and the argument is read as the first list.
    const bool sized
        = count > 3 && std::sscanf(arguments[3], "%dx%d", &settings.width, &settings.height) == 2;
    if (count < 3) {
        std::cerr
            << "usage: render_layout NAME.json OUT.png [WIDTHxHEIGHT] [LIST=ROW.json,COUNT[,ABREAST]]...\n";
        return 2;
    }
    try {
        render::openPackage("render_layout");
        stage::open(settings);
        const std::shared_ptr<Widget> layout = layouts::get(arguments[1]);
        for (int n = sized ? 4 : 3; n < count; ++n)
            fillList(*layout, arguments[n]);
        render::savePicture(sceneWith(layout), arguments[2]);
        stage::close();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
