// Reads shapes written as path texts, the way drawing programs write them.
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <stdexcept>
#include <string>

#include "canvas.h"

namespace {

constexpr double pi = std::numbers::pi;

// Walks through the text once, with at as the place of the next unread character. The pen's place,
// the last handle and the last letter carry over from step to step, since relative points and
// mirrored handles depend on them.
class PathReader {
public:
    PathReader(cairo_t* cairo, std::string_view svg)
        : pen(cairo)
        , text(svg)
    {
    }

    void draw()
    {
        while (skipBlanks(), at < text.size()) {
            // The letter may be left out when a command repeats: "L10 10 20 20" runs step twice
            // with L. After a move the further pairs are lines, so "m5 5 10 0" moves and then
            // draws a relative line.
            if (std::isalpha(static_cast<unsigned char>(text[at])))
                command = text[at++];
            else if (command == 'M')
                command = 'L';
            else if (command == 'm')
                command = 'l';
            step();
        }
    }

private:
    void skipBlanks()
    {
        while (at < text.size() && (text[at] == ' ' || text[at] == ',' || text[at] == '\n'))
            ++at;
    }

    double number()
    {
        skipBlanks();
        std::size_t end = at;
        if (end < text.size() && (text[end] == '-' || text[end] == '+'))
            ++end;
        // Numbers may stand without a blank between them: a second point or a sign ends the one
        // being read, so ".5.5-3" gives 0.5, 0.5 and -3.
        bool point = false;
        while (end < text.size()
            && (std::isdigit(static_cast<unsigned char>(text[end])) || (text[end] == '.' && !point)))
            point |= text[end++] == '.';
        if (end == at)
            throw std::runtime_error(
                "path: a number is missing at \"" + std::string(text.substr(at, 12)) + '"');
        const double value = std::strtod(std::string(text.substr(at, end - at)).c_str(), nullptr);
        at = end;
        return value;
    }

    struct Point {
        double x, y;
    };

    Point point()
    {
        const bool relative = std::islower(static_cast<unsigned char>(command));
        // Read in a statement of its own because it comes first in the text. The pen's x and y
        // stay put until go, so all points of one relative curve count from where that curve
        // starts.
        const double px = number() + (relative ? x : 0);
        return {px, number() + (relative ? y : 0)};
    }

    void go(Point to) { x = to.x, y = to.y; }

    void curve(Point a, Point b, Point to)
    {
        cairo_curve_to(pen, a.x, a.y, b.x, b.y, to.x, to.y);
        handle = b;
        go(to);
    }

    void bow(Point a, Point to)
    {
        // A curve with one handle, turned into cairo's kind with two: each lies two thirds of the
        // way from an end to a. From 0, 0 by 30, 60 to 60, 0 they are 20, 40 and 40, 40.
        const Point first{x + (a.x - x) * 2 / 3, y + (a.y - y) * 2 / 3};
        curve(first, {to.x + (a.x - to.x) * 2 / 3, to.y + (a.y - to.y) * 2 / 3}, to);
        // curve has just stored its second handle; a following T has to mirror the single one
        // instead.
        handle = a;
    }

    Point mirroredHandle(std::string_view after) const
    {
        // With the pen at 10, 10 and the old handle at 8, 4 the mirrored one is 12, 16. After a
        // command of another kind the pen's own place serves as the handle.
        return after.find(last) == std::string_view::npos ? Point{x, y}
                                                          : Point{2 * x - handle.x, 2 * y - handle.y};
    }

    void step()
    {
        switch (std::toupper(static_cast<unsigned char>(command))) {
        case 'M':
            go(point());
            start = {x, y};
            cairo_move_to(pen, x, y);
            break;
        case 'L':
            go(point());
            cairo_line_to(pen, x, y);
            break;
        case 'H':
            x = number() + (command == 'h' ? x : 0);
            cairo_line_to(pen, x, y);
            break;
        case 'V':
            y = number() + (command == 'v' ? y : 0);
            cairo_line_to(pen, x, y);
            break;
        case 'C': {
            const Point a = point(), b = point();
            curve(a, b, point());
            break;
        }
        case 'S': {
            const Point a = mirroredHandle("CcSs"), b = point();
            curve(a, b, point());
            break;
        }
        case 'Q': {
            const Point a = point();
            bow(a, point());
            break;
        }
        case 'T': {
            const Point a = mirroredHandle("QqTt");
            bow(a, point());
            break;
        }
        case 'A':
            arc();
            break;
        case 'Z':
            cairo_close_path(pen);
            go(start);
            break;
        default:
            throw std::runtime_error(std::string("path: unknown command ") + command);
        }
        last = command;
    }

    void arc()
    {
        double rx = std::abs(number()), ry = std::abs(number());
        const double turn = number() * pi / 180;
        const bool large = number() != 0, clockwise = number() != 0;
        const Point to = point();
        const double dx = (x - to.x) / 2, dy = (y - to.y) / 2;
        const double ax = std::cos(turn) * dx + std::sin(turn) * dy,
                     ay = -std::sin(turn) * dx + std::cos(turn) * dy;
        // Above 1 the ellipse is too small to reach both ends and grows until it just does: radii
        // of 10 for ends 40 apart give 2, so both become 20.
        const double tight = std::sqrt(ax * ax / (rx * rx) + ay * ay / (ry * ry));
        if (tight > 1)
            rx *= tight, ry *= tight;
        const double below = rx * rx * ay * ay + ry * ry * ax * ax;
        const double root = below == 0 ? 0 : std::sqrt(std::max(0.0, (rx * rx * ry * ry - below) / below));
        const double k = large == clockwise ? -root : root;
        const double cx = k * rx * ay / ry, cy = -k * ry * ax / rx;
        const double from = std::atan2((ay - cy) / ry, (ax - cx) / rx),
                     end = std::atan2((-ay - cy) / ry, (-ax - cx) / rx);
        // Cairo's arcs are circular, so a unit circle is drawn in a turned and stretched frame.
        // Its points are fixed as they are added; restoring the frame leaves them in place and
        // keeps later lines unstretched.
        cairo_save(pen);
        cairo_translate(pen, std::cos(turn) * cx - std::sin(turn) * cy + (x + to.x) / 2,
            std::sin(turn) * cx + std::cos(turn) * cy + (y + to.y) / 2);
        cairo_rotate(pen, turn);
        cairo_scale(pen, rx, ry);
        clockwise ? cairo_arc(pen, 0, 0, 1, from, end) : cairo_arc_negative(pen, 0, 0, 1, from, end);
        cairo_restore(pen);
        go(to);
    }

    cairo_t* pen;
    std::string_view text;
    std::size_t at = 0;
    char command = 'M', last = ' ';
    double x = 0, y = 0;
    Point start{0, 0}, handle{0, 0};
};

}

Canvas& Canvas::path(std::string_view svg)
{
    PathReader(pen(), svg).draw();
    return *this;
}
