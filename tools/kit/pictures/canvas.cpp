/*
 * Paints shapes with cairo and adds the soft light that cairo lacks. Shapes gather in the
 * context's path; paint copies that path and lays shadows, outline, gradient, gloss and inner
 * shade over each other in this order. Soft parts go through a Mask in the picture's own points:
 * the path is rendered into it, blurred or moved there, and stained onto the picture with a
 * colour. Code that touches the bytes directly has to flush the surface before it reads and mark
 * it dirty after it writes, and must keep colour at or below alpha, since cairo stores colour
 * multiplied by alpha.
 */
#include "canvas.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <stdexcept>

#include "blur.h"

namespace {

constexpr double pi = std::numbers::pi;

using PathPtr = std::unique_ptr<cairo_path_t, FreeCairo>;
using SurfacePtr = std::unique_ptr<cairo_surface_t, FreeCairo>;
using PatternPtr = std::unique_ptr<cairo_pattern_t, FreeCairo>;

void setColour(cairo_t* pen, const Colour& c)
{
    cairo_set_source_rgba(pen, c.r, c.g, c.b, c.a);
}

void addStops(cairo_pattern_t* pattern, const std::vector<Stop>& stops)
{
    for (const Stop& stop : stops)
        cairo_pattern_add_color_stop_rgba(
            pattern, stop.at, stop.colour.r, stop.colour.g, stop.colour.b, stop.colour.a);
}

// How many points of the picture one length of the drawer's own scale takes.
double deviceScale(cairo_t* pen)
{
    cairo_matrix_t m;
    cairo_get_matrix(pen, &m);
    // The root of the determinant, so turning doesn't matter and uneven scales give their
    // geometric mean: 2 across and 8 down count as 4.
    return std::sqrt(std::abs(m.xx * m.yy - m.xy * m.yx));
}

// The part of the picture that a path covers, with room around it for soft edges.
struct Area {
    // In points of the picture, whatever the pen's matrix; x and y may be negative.
    int x, y, width, height;
};

Area areaOf(cairo_t* pen, int width, int height, double margin)
{
    double x0, y0, x1, y1;
    // The extents are in the pen's own scale. All four corners are converted, because after a turn
    // any of them may be the outermost.
    cairo_path_extents(pen, &x0, &y0, &x1, &y1);
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    for (const auto& corner : {std::pair{x0, y0}, {x1, y0}, {x0, y1}, {x1, y1}}) {
        double x = corner.first, y = corner.second;
        cairo_user_to_device(pen, &x, &y);
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
    }
    // A shape that leaves the picture keeps a border outside of it, so no false edge shows.
    const double room = std::ceil(margin) + 2;
    // Limiting the shape to one point outside the picture before the room is added keeps masks
    // small however large the shape is. One that begins at -500 with a margin of 5 gets a room of
    // 7 and starts at -8.
    const int x = static_cast<int>(std::floor(std::max(left, -1.0) - room));
    const int y = static_cast<int>(std::floor(std::max(top, -1.0) - room));
    const int endX = static_cast<int>(std::ceil(std::min(right, width + 1.0) + room));
    const int endY = static_cast<int>(std::ceil(std::min(bottom, height + 1.0) + room));
    // A shape wholly outside could give a negative size; a mask has at least one point.
    return {x, y, std::max(1, endX - x), std::max(1, endY - y)};
}

Mask maskOf(cairo_t* pen, const cairo_path_t* path, const Area& area, double widened)
{
    const SurfacePtr surface(cairo_image_surface_create(CAIRO_FORMAT_A8, area.width, area.height));
    // Moves the area's corner to 0, 0 of the small surface, so that the pen's matrix can be taken
    // over unchanged.
    cairo_surface_set_device_offset(surface.get(), -area.x, -area.y);
    const std::unique_ptr<cairo_t, FreeCairo> mask(cairo_create(surface.get()));
    cairo_matrix_t matrix;
    cairo_get_matrix(pen, &matrix);
    // Must come before the path is appended, as the copied path is in the pen's own scale.
    cairo_set_matrix(mask.get(), &matrix);
    cairo_set_fill_rule(mask.get(), cairo_get_fill_rule(pen));
    cairo_append_path(mask.get(), path);
    if (widened > 0) {
        // Half of a stroke lies inside the shape, where the fill covers it, so twice the width
        // makes the shape grow by `widened` on each side.
        cairo_set_line_width(mask.get(), widened * 2);
        cairo_set_line_join(mask.get(), CAIRO_LINE_JOIN_ROUND);
        cairo_stroke_preserve(mask.get());
    }
    cairo_fill(mask.get());
    cairo_surface_flush(surface.get());

    Mask result(area.width, area.height);
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    // Cairo may pad the rows, so they are stepped through by stride and not by width.
    const int stride = cairo_image_surface_get_stride(surface.get());
    for (int y = 0; y < area.height; ++y)
        for (int x = 0; x < area.width; ++x)
            result.at(x, y) = static_cast<float>(rows[y * stride + x]) / 255;
    return result;
}

// How far a look goes beyond its shape.
double reachOf(const Look& look)
{
    // In the pen's own scale; paint converts it. Edges are blurred with a deviation of half their
    // blur, so 1.6 times the blur is 3.2 deviations, beyond which a bell curve has practically
    // ended.
    double reach = look.lineWidth;
    for (const auto* edges : {&look.below, &look.inside})
        for (const Edge& edge : *edges)
            reach = std::max(
                reach, edge.blur * 1.6 + edge.spread + std::max(std::abs(edge.dx), std::abs(edge.dy)));
    return reach;
}

PatternPtr gradientOf(const Look& look, const Box& bounds)
{
    // The line runs through the middle of the box: at 90 degrees from its top to its bottom, at 0
    // from left to right. The radial one begins 30% below the top and ends in a circle around the
    // middle; for a box of 100 x 40 its radius is 62.
    const double cx = bounds.x + bounds.width / 2, cy = bounds.y + bounds.height / 2;
    const double dx = std::cos(look.angle * pi / 180) * bounds.width / 2;
    const double dy = std::sin(look.angle * pi / 180) * bounds.height / 2;
    const double reach = std::max(bounds.width, bounds.height);
    PatternPtr pattern(look.radial
            ? cairo_pattern_create_radial(cx, bounds.y + bounds.height * 0.3, 0, cx, cy, reach * 0.62)
            : cairo_pattern_create_linear(cx - dx, cy - dy, cx + dx, cy + dy));
    addStops(pattern.get(), look.fill);
    return pattern;
}

// The upper half, with a bowed lower edge.
void mirrorSky(cairo_t* pen, const Box& bounds)
{
    // The sides end at 46% of the height. The curve reaches three quarters of the way to its
    // control points, so the middle hangs down to 55%.
    const double right = bounds.x + bounds.width, low = bounds.y + bounds.height * 0.46,
                 bow = bounds.height * 0.12;
    cairo_move_to(pen, bounds.x, bounds.y);
    cairo_line_to(pen, right, bounds.y);
    cairo_line_to(pen, right, low);
    cairo_curve_to(pen, bounds.x + bounds.width * 0.7, low + bow, bounds.x + bounds.width * 0.3, low + bow,
        bounds.x, low);
    cairo_close_path(pen);
}

// A fixed noise between 0 and 1: rounding by it instead of by a half hides the steps of soft gradients.
float noise(int x, int y)
{
    // Depends on the position alone, so a picture made again gets the same bytes. Negative
    // positions simply wrap around.
    std::uint32_t h
        = static_cast<std::uint32_t>(x) * 0x9e3779b1u ^ static_cast<std::uint32_t>(y) * 0x85ebca77u;
    h ^= h >> 15;
    h *= 0x2c1b3c6du;
    h ^= h >> 12;
    h *= 0x297a2d39u;
    h ^= h >> 15;
    // 24 bits fit a float exactly, so the result stays below 1.
    return static_cast<float>(h >> 8) / 16777216.0f;
}

void stain(cairo_t* pen, const Mask& mask, const Area& area, const Colour& colour)
{
    const SurfacePtr surface(cairo_image_surface_create(CAIRO_FORMAT_A8, area.width, area.height));
    unsigned char* rows = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    // Only large areas are dithered; on small ones the grain would show more than the steps. A
    // level of 100.3 becomes 101 at about three points of ten and 100 at the others. Points that
    // are practically clear are rounded as usual, so no specks appear around the shape.
    const bool large = area.width * area.height > 60000;
    for (int y = 0; y < area.height; ++y)
        for (int x = 0; x < area.width; ++x) {
            const float level = std::clamp(mask.at(x, y), 0.0f, 1.0f) * static_cast<float>(colour.a) * 255;
            rows[y * stride + x] = static_cast<unsigned char>(
                std::min(255.0f, level + (large && level > 0.02f ? noise(x, y) : 0.5f)));
        }
    cairo_surface_mark_dirty(surface.get());
    cairo_save(pen);
    // The mask is already in points of the picture, so the matrix must not act on it again. The
    // pen's clip and operator still hold.
    cairo_identity_matrix(pen);
    cairo_set_source_rgb(pen, colour.r, colour.g, colour.b);
    cairo_mask_surface(pen, surface.get(), area.x, area.y);
    cairo_restore(pen);
}

Mask moved(const Mask& mask, double dx, double dy)
{
    Mask result(mask.width, mask.height);
    // Whole points and the rest are handled apart: with dx = 2.25, point 10 takes 0.75 of point 8
    // and 0.25 of point 7. floor keeps the rest between 0 and 1 for negative moves too: -0.25 is
    // -1 and 0.75.
    const int left = static_cast<int>(std::floor(dx)), top = static_cast<int>(std::floor(dy));
    const float fx = static_cast<float>(dx - left), fy = static_cast<float>(dy - top);
    const auto read = [&](int x, int y) {
        // What comes in from outside counts like the border, as in Mask::blur.
        return mask.at(std::clamp(x, 0, mask.width - 1), std::clamp(y, 0, mask.height - 1));
    };
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            const int sx = x - left, sy = y - top;
            result.at(x, y) = (read(sx, sy) * (1 - fx) + read(sx - 1, sy) * fx) * (1 - fy)
                + (read(sx, sy - 1) * (1 - fx) + read(sx - 1, sy - 1) * fx) * fy;
        }
    return result;
}

Colour colourAt(const std::vector<Stop>& stops, double at)
{
    // Needs at least one stop, and the stops in rising order. Before the first and after the last
    // their colours go on. Two stops at the same place make a hard edge.
    if (at <= stops.front().at)
        return stops.front().colour;
    for (std::size_t n = 1; n < stops.size(); ++n)
        if (at <= stops[n].at)
            return colours::mix(stops[n - 1].colour, stops[n].colour,
                (at - stops[n - 1].at) / std::max(1e-9, stops[n].at - stops[n - 1].at));
    return stops.back().colour;
}

}

std::vector<Stop> gradient(const Colour& top, const Colour& bottom)
{
    return {{0, top}, {1, bottom}};
}
std::vector<Stop> gradient(const Colour& flat)
{
    // With a single stop cairo fills everything with its colour, so a flat look needs no case of
    // its own.
    return {{0, flat}};
}

Canvas::Canvas(int width, int height)
    : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height))
    , context(cairo_create(surface.get()))
{
    // Cairo reports no failure by itself but returns objects in an error state. A context made on
    // a failed surface takes over its error, so one check covers both.
    if (cairo_status(context.get()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("no picture of " + std::to_string(width) + " x " + std::to_string(height));
}

int Canvas::width() const
{
    return cairo_image_surface_get_width(surface.get());
}
int Canvas::height() const
{
    return cairo_image_surface_get_height(surface.get());
}

Box Canvas::used() const
{
    cairo_surface_flush(surface.get());
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    // right and bottom lie one past the last point that isn't clear, so a single point at 5, 7
    // gives a box of 1 x 1 there. right stays 0 only if all is clear.
    int left = width(), top = height(), right = 0, bottom = 0;
    for (int y = 0; y < height(); ++y)
        for (int x = 0; x < width(); ++x)
            if (rows[y * stride + x * 4 + 3] != 0) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    if (right == 0)
        return {0, 0, 1, 1};
    return {double(left), double(top), double(right - left), double(bottom - top)};
}

Canvas::Keep Canvas::keep()
{
    return Keep(pen());
}
void Canvas::move(double x, double y)
{
    cairo_translate(pen(), x, y);
}
void Canvas::scale(double x, double y)
{
    cairo_scale(pen(), x, y);
}
void Canvas::turn(double degrees)
{
    // y runs down, so positive degrees turn clockwise.
    cairo_rotate(pen(), degrees * pi / 180);
}

Canvas& Canvas::box(double x, double y, double width, double height, double radius)
{
    // No more than half of the shorter side, or the corners would overlap: a box of 100 x 40 with
    // a radius of 30 gets 20.
    const double r = std::min({radius, width / 2, height / 2});
    if (r <= 0) {
        cairo_rectangle(pen(), x, y, width, height);
        return *this;
    }
    // Otherwise cairo would draw a line from the path's last point to the start of the arc.
    cairo_new_sub_path(pen());
    cairo_arc(pen(), x + width - r, y + r, r, -pi / 2, 0);
    cairo_arc(pen(), x + width - r, y + height - r, r, 0, pi / 2);
    cairo_arc(pen(), x + r, y + height - r, r, pi / 2, pi);
    cairo_arc(pen(), x + r, y + r, r, pi, pi * 1.5);
    cairo_close_path(pen());
    return *this;
}

Canvas& Canvas::circle(double x, double y, double radius)
{
    return ellipse(x, y, radius, radius);
}

Canvas& Canvas::ellipse(double x, double y, double rx, double ry)
{
    // The squeezed matrix serves only to place the points. It is undone before anything is
    // stroked, so an outline has the same width all around. Neither radius may be 0, as cairo
    // can't invert such a matrix.
    cairo_save(pen());
    cairo_translate(pen(), x, y);
    cairo_scale(pen(), rx, ry);
    cairo_new_sub_path(pen());
    cairo_arc(pen(), 0, 0, 1, 0, 2 * pi);
    cairo_close_path(pen());
    cairo_restore(pen());
    return *this;
}

Canvas& Canvas::polygon(std::initializer_list<double> points)
{
    const double* point = points.begin();
    // Takes the numbers in pairs; an odd one at the end is left out.
    for (std::size_t n = 0; n + 1 < points.size(); n += 2)
        n == 0 ? cairo_move_to(pen(), point[0], point[1]) : cairo_line_to(pen(), point[n], point[n + 1]);
    cairo_close_path(pen());
    return *this;
}

Canvas& Canvas::star(double x, double y, double outer, double inner, int points, double turn)
{
    // Outer and inner corners take turns, starting with an outer one at the top. Five points make
    // ten corners, 36 degrees apart.
    for (int n = 0; n < points * 2; ++n) {
        const double radius = n % 2 == 0 ? outer : inner;
        const double angle = pi * n / points - pi / 2 + turn * pi / 180;
        const double px = x + radius * std::cos(angle), py = y + radius * std::sin(angle);
        n == 0 ? cairo_move_to(pen(), px, py) : cairo_line_to(pen(), px, py);
    }
    cairo_close_path(pen());
    return *this;
}

Box Canvas::extents() const
{
    double x0, y0, x1, y1;
    cairo_path_extents(pen(), &x0, &y0, &x1, &y1);
    // In the pen's current scale, so it has to be asked before a move or turn that isn't meant to
    // count.
    return {x0, y0, x1 - x0, y1 - y0};
}

void Canvas::paint(const Look& look)
{
    const double unit = deviceScale(pen());
    // Area and bounds are measured while the path is still there. It is then copied and cleared,
    // as the steps below each append it when they need it.
    const Area area = areaOf(pen(), width(), height(), reachOf(look) * unit);
    const Box bounds = extents();
    const PathPtr shape(cairo_copy_path(pen()));
    cairo_new_path(pen());

    for (const Edge& edge : look.below) {
        Mask shadow = maskOf(pen(), shape.get(), area, look.lineWidth + edge.spread);
        shadow.blur(edge.blur * unit / 2);
        // Offsets are scaled to the picture but not turned with the shape, so shadows fall the
        // same way on turned shapes.
        stain(pen(), moved(shadow, edge.dx * unit, edge.dy * unit), area, edge.colour);
    }
    if (look.lineWidth > 0) {
        cairo_append_path(pen(), shape.get());
        // Twice the width, as the inner half is covered by the shape. The line's colour also fills
        // the shape, so it shines through a fill that isn't opaque and shows alone if there is
        // none.
        cairo_set_line_width(pen(), look.lineWidth * 2);
        cairo_set_line_join(pen(), CAIRO_LINE_JOIN_ROUND);
        setColour(pen(), look.line);
        cairo_stroke_preserve(pen());
        cairo_fill(pen());
    }
    if (!look.fill.empty()) {
        const PatternPtr pattern = gradientOf(look, bounds);
        cairo_append_path(pen(), shape.get());
        cairo_set_source(pen(), pattern.get());
        cairo_fill(pen());
    }
    if (look.gloss > 0) {
        // Takes the clip back at the end of the block; otherwise the inner shade and all later
        // painting would be cut to this shape.
        const Keep state(pen());
        cairo_append_path(pen(), shape.get());
        cairo_clip(pen());
        mirrorSky(pen(), bounds);
        fill({{0, colours::white.alpha(look.gloss)}, {1, colours::white.alpha(look.gloss * 0.25)}}, 0,
            bounds.y, 0, bounds.y + bounds.height * 0.5);
    }
    if (look.inside.empty())
        return;
    // Inner shade is the blurred outside of the moved shape, cut by the shape where it really
    // stands. With dy = 2 and no blur, the top two rows lie outside of the moved copy, become 1
    // when inverted, and stay as a rim; the rest is 0.
    const Mask whole = maskOf(pen(), shape.get(), area, 0);
    for (const Edge& edge : look.inside) {
        Mask soft = moved(whole, edge.dx * unit, edge.dy * unit);
        soft.invert();
        soft.blur(edge.blur * unit / 2);
        soft.multiply(whole);
        stain(pen(), soft, area, edge.colour);
    }
}

void Canvas::fill(const Colour& colour)
{
    setColour(pen(), colour);
    cairo_fill(pen());
}

void Canvas::fill(const std::vector<Stop>& stops, double x0, double y0, double x1, double y1)
{
    const PatternPtr pattern(cairo_pattern_create_linear(x0, y0, x1, y1));
    addStops(pattern.get(), stops);
    cairo_set_source(pen(), pattern.get());
    cairo_fill(pen());
}

void Canvas::stroke(const Colour& colour, double width, bool round)
{
    setColour(pen(), colour);
    // Measured in the pen's scale when it strokes, so a scaled pen draws wider lines.
    cairo_set_line_width(pen(), width);
    cairo_set_line_cap(pen(), round ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
    cairo_set_line_join(pen(), round ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
    cairo_stroke(pen());
}

void Canvas::clip()
{
    // Can only narrow what is already clipped; dropping a Keep made before is what widens it
    // again.
    cairo_clip(pen());
}

void Canvas::wash(const std::vector<Stop>& stops, double angle)
{
    Canvas layer(width(), height());
    const double ax = std::cos(angle * pi / 180), ay = std::sin(angle * pi / 180);
    // The picture's length along the angle, so that `at` runs from 0 at one side or corner to 1 at
    // the opposite one. At 90 degrees and a height of 100, row 0 gives 0 and row 99 gives 0.99.
    const double reach = std::abs(ax) * width() + std::abs(ay) * height();
    cairo_surface_flush(layer.surface.get());
    unsigned char* rows = cairo_image_surface_get_data(layer.surface.get());
    const int stride = cairo_image_surface_get_stride(layer.surface.get());
    for (int y = 0; y < height(); ++y) {
        auto* row = reinterpret_cast<std::uint32_t*>(rows + y * stride);
        for (int x = 0; x < width(); ++x) {
            const double at = ((x - width() / 2.0) * ax + (y - height() / 2.0) * ay) / reach + 0.5;
            const Colour c = colourAt(stops, at);
            const double grain = noise(x, y);
            const auto level
                = [&](double v) { return static_cast<std::uint32_t>(std::min(255.0, v * 255 + grain)); };
            const std::uint32_t alpha = level(c.a);
            // Colour is stored multiplied by alpha and must not exceed it, which the rounding
            // could otherwise cause.
            const auto part = [&](double v) { return std::min(alpha, level(v * c.a)); };
            row[x] = alpha << 24 | part(c.r) << 16 | part(c.g) << 8 | part(c.b);
        }
    }
    cairo_surface_mark_dirty(layer.surface.get());
    const Keep state(pen());
    // The layer is as large as the picture and has to lie exactly on it, wherever the pen has
    // moved. A clip still limits it.
    cairo_identity_matrix(pen());
    draw(layer, 0, 0);
}

void Canvas::glow(
    double x, double y, double rx, double ry, const Colour& colour, double power, cairo_operator_t how)
{
    const auto strength = [&](double px, double py) {
        // 0 in the middle and 1 on the rim, so neither radius may be 0. Half a cosine wave falls
        // softly at both ends; halfway out, a power of 2 gives 0.5 and a power of 4 gives 0.25.
        // Beyond the rim the cosine would rise again, hence the test.
        const double far = std::hypot((px - x) / rx, (py - y) / ry);
        return far < 1 ? std::pow(0.5 + 0.5 * std::cos(far * pi), power / 2) : 0;
    };
    shine({x - rx, y - ry, rx * 2, ry * 2}, strength, colour, how);
}

void Canvas::shine(const Box& where, const std::function<double(double x, double y)>& strength,
    const Colour& colour, cairo_operator_t how)
{
    // The box serves only to find the area and isn't a clip: strength is also asked for a few
    // points around it, and should have fallen to 0 there. Whatever path was begun before is
    // dropped with it.
    box(where.x, where.y, where.width, where.height);
    const Area area = areaOf(pen(), width(), height(), 1);
    cairo_new_path(pen());
    cairo_matrix_t inverse;
    cairo_get_matrix(pen(), &inverse);
    // A matrix that flattens everything leaves nothing to light.
    if (cairo_matrix_invert(&inverse) != CAIRO_STATUS_SUCCESS)
        return;
    Mask mask(area.width, area.height);
    for (int row = 0; row < area.height; ++row)
        for (int column = 0; column < area.width; ++column) {
            // The middle of the point, taken back into the pen's scale, in which strength expects
            // its place.
            double px = area.x + column + 0.5, py = area.y + row + 0.5;
            cairo_matrix_transform_point(&inverse, &px, &py);
            mask.at(column, row) = static_cast<float>(strength(px, py));
        }
    const Keep state(pen());
    cairo_set_operator(pen(), how);
    stain(pen(), mask, area, colour);
}

void Canvas::blur(double radius)
{
    cairo_surface_flush(surface.get());
    unsigned char* rows = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    // Holds 0 to 255 here, not 0 to 1. All four channels are blurred as they are stored,
    // multiplied by alpha, so clear points don't bleed their colour into the edges. As with a
    // look's edges, the deviation is half the radius.
    Mask channel(width(), height());
    for (int n = 0; n < 4; ++n) {
        for (int y = 0; y < height(); ++y)
            for (int x = 0; x < width(); ++x)
                channel.at(x, y) = rows[y * stride + x * 4 + n];
        channel.blur(radius / 2);
        for (int y = 0; y < height(); ++y)
            for (int x = 0; x < width(); ++x)
                rows[y * stride + x * 4 + n]
                    = static_cast<unsigned char>(std::min(255.0f, channel.at(x, y) + noise(x, y)));
    }
    // Colour may not exceed alpha after the noise.
    for (int y = 0; y < height(); ++y)
        for (int x = 0; x < width(); ++x) {
            unsigned char* texel = rows + y * stride + x * 4;
            for (int n = 0; n < 3; ++n)
                texel[n] = std::min(texel[n], texel[3]);
        }
    cairo_surface_mark_dirty(surface.get());
}

void Canvas::draw(const Canvas& other, double x, double y, double opacity, cairo_operator_t how)
{
    // Gives the pen its former operator and source back. The place is in the pen's scale, so the
    // other picture is moved, scaled and turned along.
    const Keep state(pen());
    cairo_set_operator(pen(), how);
    cairo_set_source_surface(pen(), other.surface.get(), x, y);
    cairo_paint_with_alpha(pen(), opacity);
}

void Canvas::stencil(const Canvas& shape, double x, double y, const std::vector<Stop>& stops)
{
    const PatternPtr pattern(cairo_pattern_create_linear(x, y, x, y + shape.height()));
    addStops(pattern.get(), stops);
    cairo_set_source(pen(), pattern.get());
    // Only the alpha of the other picture counts, not its colours. The gradient spans its whole
    // height, clear borders included.
    cairo_mask_surface(pen(), shape.surface.get(), x, y);
}
