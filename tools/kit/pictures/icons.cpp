/*
 * Draws icons out of layers of shapes laid down in a field of 100 x 100 and scaled to the wanted
 * size. load() fills the table of layers by name, and draw() looks a name up there, so loading has
 * to come first. draw() goes through the layers twice: once to gather the bodies into one
 * silhouette for the outline and the shadow, then once more to paint each layer over it. Both
 * rounds turn the shape's text into a path on the canvas, which the next fill, stroke or paint
 * uses. icon() offers all this as a kind of picture, set up by a wish.
 */
#include "icons.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <map>
#include <stdexcept>
#include <vector>

#include "core/text.h"
#include "lists.h"
#include "wish.h"

namespace {

// Icons are drawn in a field of 100 x 100.
constexpr double fieldSize = 100;

// A width of 0 or less gives way to the look's own: 3 for "line" and 6 for "soft". Other looks
// don't read it.
struct Layer {
    std::string look, colour, shape;
    double width = 0; // of lines
};
// std::less<> lets draw() search with a string_view without making a string first.
std::map<std::string, std::vector<Layer>, std::less<>> shapes;

// "main", "second" or a palette name, then perhaps "+3" (lighter by 0.3), "-3" (darker) and "/5" (half
// opaque).
Colour colourOf(std::string_view text, const icons::Paint& paint)
{
    // Palette names may hold a "-" themselves, so the last one is taken, and it counts only with a
    // digit after it. "quality-grey" finds the "-" at 7, but "g" follows, so all of it is the
    // name; "quality-grey-3" is cut at 12.
    const std::size_t nameEnd = std::min(text.find_first_of("+/"), text.find_last_of('-'));
    const bool shaded = nameEnd != text.npos && nameEnd + 1 < text.size()
        && std::isdigit(static_cast<unsigned char>(text[nameEnd + 1]));
    const std::string_view name = shaded ? text.substr(0, nameEnd) : text;
    Colour colour = name == "main" ? paint.main : name == "second" ? paint.second : style::colour(name);
    // Pairs of a sign and one digit, applied from left to right: "main+3/5" is cut at 4, made
    // lighter by 0.3, then its opacity is multiplied by 0.5. Without shading the loop starts at
    // the end and does nothing.
    for (std::size_t at = shaded ? nameEnd : text.size(); at + 1 < text.size(); at += 2) {
        const double amount = (text[at + 1] - '0') / 10.0;
        if (text[at] == '/')
            colour.a *= amount;
        else
            colour = text[at] == '+' ? colours::lighter(colour, amount) : colours::darker(colour, amount);
    }
    return colour;
}

// Goes back along the path on the other side of the middle, so that a half shape becomes a whole one.
void mirrorBack(cairo_t* pen)
{
    // A copy, because the loops below read the path while the same pen gets new segments. It is
    // ours to destroy.
    cairo_path_t* half = cairo_copy_path(pen);
    struct Step {
        bool curve;
        cairo_path_data_t points[3];
        // Cairo keeps just the end of a segment, but going backwards needs the place where it
        // began.
        cairo_path_data_t from;
    };
    std::vector<Step> steps;
    cairo_path_data_t at{};
    // Each element is a header and its points, and the header's length counts itself too; the last
    // point is therefore at length - 1.
    for (int n = 0; n < half->num_data; n += half->data[n].header.length) {
        const cairo_path_data_t* data = &half->data[n];
        if (data->header.type == CAIRO_PATH_LINE_TO)
            steps.push_back({false, {data[1], {}, {}}, at});
        else if (data->header.type == CAIRO_PATH_CURVE_TO)
            steps.push_back({true, {data[1], data[2], data[3]}, at});
        // Closing has no point, so reading one here would take the header for a place.
        if (data->header.type != CAIRO_PATH_CLOSE_PATH)
            at = data[data->header.length - 1];
    }
    // Each segment is run from its end to its start, so a curve's two control points change
    // places. "M50 10L80 50L50 90" goes on to 20 50 and then to 50 10. The half should begin and
    // end at x = 50, or the two sides don't meet.
    for (auto step = steps.rbegin(); step != steps.rend(); ++step)
        if (step->curve)
            cairo_curve_to(pen, fieldSize - step->points[1].point.x, step->points[1].point.y,
                fieldSize - step->points[0].point.x, step->points[0].point.y, fieldSize - step->from.point.x,
                step->from.point.y);
        else
            cairo_line_to(pen, fieldSize - step->from.point.x, step->from.point.y);
    cairo_close_path(pen);
    cairo_path_destroy(half);
}

// A path text, or words such as "circle 50 50 30", "box 10 10 80 60 8", "star 50 50 40 18 5", "text 40 50 50
// 金"; "half" before a path mirrors it, "both" draws it on both sides. Several are parted by ";". The word
// "$text" stands for the one that the picture asks for.
void addShape(Canvas& canvas, std::string_view shape, const icons::Paint& paint)
{
    // Nothing is painted here: all parts join the current path, and the caller fills or strokes
    // them together.
    for (const auto& written : text::split(shape, ";")) {
        const std::string part(text::trim(written));
        const auto words = text::split(part, " ");
        // Words count from 0, which is the shape's name. Numbers left out are 0, so the corners of
        // a "box" or the last value of a "star" may be omitted.
        const auto number
            = [&](std::size_t n) { return n < words.size() ? std::atof(std::string(words[n]).c_str()) : 0; };
        if (words[0] == "circle")
            canvas.circle(number(1), number(2), number(3));
        else if (words[0] == "ellipse")
            canvas.ellipse(number(1), number(2), number(3), number(4));
        else if (words[0] == "box")
            canvas.box(number(1), number(2), number(3), number(4), number(5));
        else if (words[0] == "star")
            canvas.star(number(1), number(2), number(3), number(4), static_cast<int>(number(5)), number(6));
        else if (words[0] == "text")
            canvas.text(
                words.at(4) == "$text" ? paint.text : words.at(4), number(2), number(3), {.size = number(1)});
        else if (words[0] == "half") {
            // Cuts off "half " with its space; "both " below is just as long.
            canvas.path(std::string_view(part).substr(5));
            mirrorBack(canvas.pen());
        } else if (words[0] == "both") {
            canvas.path(std::string_view(part).substr(5));
            const Canvas::Keep state = canvas.keep();
            // Moving by 100 and then flipping sends x to 100 - x. Unlike "half", this gives two
            // separate outlines, not one joined in the middle.
            canvas.move(fieldSize, 0);
            canvas.scale(-1, 1);
            canvas.path(std::string_view(part).substr(5));
        } else
            canvas.path(part);
    }
}

// Layers that fill an area and so belong to the silhouette. The others, such as "line" and "soft",
// get neither the common outline nor a shadow.
bool hasBody(const Layer& layer)
{
    return layer.look == "solid" || layer.look == "metal" || layer.look == "glass" || layer.look == "plain";
}

void paintLayer(Canvas& canvas, const Layer& layer, const icons::Paint& paint)
{
    const Colour colour = colourOf(layer.colour, paint);
    addShape(canvas, layer.shape, paint);
    if (layer.look == "line") {
        canvas.stroke(colour, layer.width > 0 ? layer.width : 3);
        return;
    }
    // "plain" ends up with the flat look, as does a name that isn't known, but only "plain" counts
    // as a body and gets the thin line.
    Look look = layer.look == "solid" ? style::solid(colour, 1.5)
        : layer.look == "metal"       ? style::metal(colour, 1.5)
        : layer.look == "glass"       ? style::glass(colour, 1.5)
                                      : style::flat(colour);
    // The group's outline is drawn already; what lies inside of it is parted by thinner lines.
    look.lineWidth = hasBody(layer) ? 1.1 : 0;
    look.line = style::ink(colour).alpha(0.7);
    // Replaces the whole look, line and filling included, so that just the blurred colour remains.
    if (layer.look == "soft")
        look = {.below = {{colour, 0, 0, layer.width > 0 ? layer.width : 6}}};
    canvas.paint(look);
}

void icon(Canvas& canvas, const Wish& wish)
{
    // Zoom works around the middle: 0.5 in a picture of 64 x 64 gives a size of 32, placed at 16,
    // 16.
    const double size = std::min(wish.width, wish.height) * wish.number("zoom", 1);
    const std::string colour = wish.text("colour", wish.text("tint", "gold")); // a tint only colours icons
    icons::draw(canvas, wish.text("icon", "star"), (wish.width - size) / 2, (wish.height - size) / 2, size,
        {style::colour(colour), wish.colour("second", "white"), wish.text("text")});
}

}

namespace icons {

void load(const std::string& file)
{
    // Layers are added to those already there, so loading the same file twice would draw each
    // layer twice. Their order in the file is the order of painting.
    for (const auto& [name, layers] : lists::read(file).fields())
        for (const Value& layer : layers)
            shapes[std::string(name)].push_back(
                {layer.at(1).text(), layer.at(2).text(), layer.at(3).text(), layer.at(4).number()});
}

void draw(Canvas& canvas, std::string_view name, double x, double y, double size, const Paint& paint)
{
    const auto found = shapes.find(name);
    if (found == shapes.end())
        throw std::runtime_error("icons.json has no \"" + std::string(name) + '"');
    const Canvas::Keep state = canvas.keep();
    canvas.move(x, y);
    canvas.scale(size / fieldSize, size / fieldSize);
    // Small icons need a stronger outline than large ones, in their own measure.
    const double outline = std::clamp(1.6 * fieldSize / size, 2.0, 4.5);
    // The bodies are gathered on a surface of their own, so that the icon casts one shadow and
    // layers that overlap cast none on each other.
    cairo_push_group(canvas.pen());
    for (const Layer& layer : found->second)
        if (hasBody(layer)) {
            addShape(canvas, layer.shape, paint);
            cairo_fill_preserve(canvas.pen());
            // Half of a stroke lies inside the edge, hence the double width. At size 64 the
            // outline is 1.6 * 100 / 64 = 2.5, so a stroke of 5 leaves 2.5 outside.
            canvas.stroke(style::ink(colourOf(layer.colour, paint)).alpha(1), outline * 2);
        }
    cairo_pattern_t* silhouette = cairo_pop_group(canvas.pen());
    {
        const Canvas::Keep shadow = canvas.keep();
        cairo_matrix_t lower;
        cairo_pattern_get_matrix(silhouette, &lower);
        cairo_set_source_rgba(canvas.pen(), 0.02, 0.03, 0.12, 0.4);
        canvas.move(0, 1.8 * outline / 2.5);
        // The silhouette serves as a stencil for the dark colour. It follows the move just made,
        // so it lands lower: by 1.8 for an outline of 2.5. The move has to end before the
        // silhouette itself is painted.
        cairo_mask(canvas.pen(), silhouette);
    }
    cairo_set_source(canvas.pen(), silhouette);
    cairo_paint(canvas.pen());
    cairo_pattern_destroy(silhouette);
    // paintLayer() adds to whatever path there is, so it must start with an empty one.
    cairo_new_path(canvas.pen());
    for (const Layer& layer : found->second)
        paintLayer(canvas, layer, paint);
}

}

std::vector<Kind> kinds::icons()
{
    return {{"icon", 64, 64, icon}};
}
