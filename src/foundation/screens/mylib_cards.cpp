// The card that the roster shows for every player. Stretched pictures are slow to draw by the hundred, so
// launch bakes those of the card into plain ones.
#include <cmath>
#include <functional>

#include "core/files.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/sprites/canvas.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr std::string_view cardLayout = "Players_Dormitory_Information_Player.json";

std::string bakedPicture(int number)
{
    return text::format("NodeWidgetPlayerCenter_%d.png", {number});
}

// Numbers all nodes below the root, parents before their children, and draws them in that order.
void visit(Node& node, int& next, const std::function<void(Image& stretched, int number)>& callback)
{
    for (const auto& child : std::vector(node.children())) {
        const int number = next++;
        child->setZ(number);
        auto* const image = dynamic_cast<Image*>(child.get());
        if (image && image->insets())
            callback(*image, number);
        visit(*child, next, callback);
    }
}

void bake(const Image& stretched, int number)
{
    if (!stretched.picture())
        return;
    Image alone; // without children, tint and place, which the card keeps
    alone.setPicture(*stretched.picture());
    alone.setInsets(stretched.insets());
    alone.setSize(stretched.size());
    alone.setAnchor({0, 0});
    Canvas canvas(int(std::ceil(alone.size().width)), int(std::ceil(alone.size().height)));
    canvas.draw(alone);
    canvas.save(files::writableFolder() + "tmp/" + bakedPicture(number));
}

std::shared_ptr<Widget> prepare()
{
    const auto card = layouts::get(cardLayout);
    int next = 0;
    visit(*card, next, [](Image& stretched, int number) {
        const std::string baked = bakedPicture(number);
        if (files::exists(baked) && stretched.setPicture(baked, From::file)) // no substitute for it
            stretched.setInsets({});
    });
    return card;
}

struct Prepared {
    std::shared_ptr<Widget> card;

    Prepared()
    {
        files::onForget([this] { card.reset(); });
    }
};

}

namespace mylib {

void preHandleNodeWidgetPlayerCenter()
{
    if (const auto card = layouts::load(cardLayout)) {
        int next = 0;
        visit(*card, next, bake);
    }
}

std::shared_ptr<Widget> getNodeWidgetPlayerCenter()
{
    static Prepared& prepared = *new Prepared;
    if (!prepared.card)
        prepared.card = prepare();
    return prepared.card;
}

}
