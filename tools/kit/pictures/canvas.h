// What the kit's pictures are painted on: shapes, and looks that give every shape the same soft light from
// above: drop shadow, outline, gradient, rim light, inner shade and gloss.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include <cairo.h>

#include "colour.h"

struct Stop {
    double at = 0;
    Colour colour;
};

// A soft copy of a shape's edge, moved and blurred: shadows and glows, outside or inside of it.
struct Edge {
    Colour colour;
    double dx = 0, dy = 0, blur = 0;
    double spread = 0; // makes an outer one larger before it is blurred
};

struct Look {
    std::vector<Stop> fill = {}; // none: nothing but the edges
    double angle = 90;           // of the gradient: 90 runs down, 0 to the right
    bool radial = false;         // from the upper middle outwards
    Colour line = colours::none;
    double lineWidth = 0;          // outside of the shape
    std::vector<Edge> below = {};  // outside, under the shape
    std::vector<Edge> inside = {}; // on the shape, clipped by it
    double gloss = 0;              // 0 to 1: the mirrored sky on its upper half
};

// Two colours from top to bottom, or one.
std::vector<Stop> gradient(const Colour& top, const Colour& bottom);
std::vector<Stop> gradient(const Colour& flat);

struct Box {
    double x = 0, y = 0, width = 0, height = 0;
};

enum class Align { left, centre };

struct Font {
    double size = 24;
    double slant = 0;   // share of the height by which the top leans to the right
    double spacing = 0; // between letters
};

struct FreeCairo {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* cairo) const { cairo_destroy(cairo); }
    void operator()(cairo_path_t* path) const { cairo_path_destroy(path); }
    void operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
};

class Canvas {
public:
    Canvas(int width, int height);
    int width() const;
    int height() const;
    cairo_t* pen() const { return context.get(); }
    std::string png() const;
    Box used() const; // what remains without clear borders, at least one point

    // Changes of position and clipping last until the answer is dropped.
    class Keep;
    [[nodiscard]] Keep keep();
    void move(double x, double y);
    void scale(double x, double y);
    void turn(double degrees);

    // Shapes are added to the path, which the next paint, fill, stroke or clip uses up.
    Canvas& box(double x, double y, double width, double height, double radius = 0);
    Canvas& circle(double x, double y, double radius);
    Canvas& ellipse(double x, double y, double rx, double ry);
    Canvas& polygon(std::initializer_list<double> points);
    Canvas& star(double x, double y, double outer, double inner, int points, double turn = 0);
    Canvas& path(std::string_view svg); // M L H V C S Q T A Z, capitals absolute, small letters relative
    // y is the middle of the capitals' and Chinese characters' height.
    Canvas& text(std::string_view words, double x, double y, const Font& font, Align align = Align::centre);
    Box extents() const; // of the path so far

    void paint(const Look& look);
    void fill(const Colour& colour);
    void fill(const std::vector<Stop>& stops, double x0, double y0, double x1, double y1);
    void stroke(const Colour& colour, double width, bool round = true);
    void clip();

    // Light and shade without an edge. These are dithered, so that large ones show no bands.
    void wash(const std::vector<Stop>& stops, double angle = 90); // fills everything
    void glow(double x, double y, double rx, double ry, const Colour& colour, double power = 2,
        cairo_operator_t how = CAIRO_OPERATOR_OVER);
    // Light as strong as `strength` says for each point of a box, 0 to 1.
    void shine(const Box& where, const std::function<double(double x, double y)>& strength,
        const Colour& colour, cairo_operator_t how = CAIRO_OPERATOR_ADD);

    void blur(double radius);
    void draw(const Canvas& other, double x, double y, double opacity = 1,
        cairo_operator_t how = CAIRO_OPERATOR_OVER);
    // Fills what another picture covers with colours of one's own.
    void stencil(const Canvas& shape, double x, double y, const std::vector<Stop>& stops);

private:
    std::unique_ptr<cairo_surface_t, FreeCairo> surface;
    std::unique_ptr<cairo_t, FreeCairo> context;
};

class Canvas::Keep {
public:
    explicit Keep(cairo_t* cairo)
        : pen(cairo)
    {
        cairo_save(pen);
    }
    ~Keep() { cairo_restore(pen); }
    Keep(const Keep&) = delete;
    Keep& operator=(const Keep&) = delete;

private:
    cairo_t* pen;
};

double textWidth(std::string_view words, const Font& font);
