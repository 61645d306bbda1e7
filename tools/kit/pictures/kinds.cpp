/*
 * Finds the kind that a wish names and lets it draw, then draws the parts listed under "on" above
 * it. Each part is a wish of its own and goes through the same draw(), so parts can carry further
 * parts. The kinds come from the tables of the other sources, gathered once at the first search.
 */
#include <stdexcept>

#include "wish.h"

namespace {

std::vector<Kind> gather()
{
    std::vector<Kind> all;
    // A new table has to be named here to be found. If two kinds share a name, the earlier one
    // wins.
    for (const auto table : {kinds::controls, kinds::panels, kinds::arenas, kinds::icons, kinds::people,
             kinds::badges, kinds::figures, kinds::lights, kinds::courts, kinds::courtyards, kinds::town,
             kinds::buildings, kinds::generals, kinds::cards, kinds::rooms, kinds::maps})
        for (const Kind& kind : table())
            all.push_back(kind);
    return all;
}

// "at" is [x, y, width, height] in points of the picture below; without it a part takes the whole of that.
void drawOnTop(Canvas& canvas, const Wish& below, const Value& part)
{
    const Value at = part["at"];
    const Canvas::Keep place = canvas.keep();
    canvas.move(at.at(1).number(), at.at(2).number());
    kinds::draw(canvas, Wish(part, at.at(3).number(below.width), at.at(4).number(below.height)));
}

}

namespace kinds {

const Kind& find(std::string_view name)
{
    // Lives until the program ends, so the returned reference stays valid.
    static const std::vector<Kind> all = gather();
    std::string known;
    for (const Kind& kind : all) {
        if (kind.name == name)
            return kind;
        known += ' ' + std::string(kind.name);
    }
    throw std::runtime_error("nobody draws a \"" + std::string(name) + "\"; there are:" + known);
}

void draw(Canvas& canvas, const Wish& wish)
{
    {
        // Whatever the kind changes on the canvas is undone before the parts are placed.
        const Canvas::Keep state = canvas.keep();
        find(wish.text("draw")).draw(canvas, wish);
    }
    for (const Value& part : wish.value("on"))
        drawOnTop(canvas, wish, part);
}

}
