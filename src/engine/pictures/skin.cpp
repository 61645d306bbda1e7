#include "engine/pictures/skin.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {

Size keptSize(const Picture& picture)
{
    const Size stored = picture.texels.size;
    return picture.rotated ? Size{stored.height, stored.width} : stored;
}

// What trimming has left of the picture, in the points of the whole one.
Rect keptArea(const Picture& picture)
{
    const Size kept = keptSize(picture);
    const Vec2 centre = Vec2{picture.original.width / 2, picture.original.height / 2} + picture.trim;
    return {{centre.x - kept.width / 2, centre.y - kept.height / 2}, kept};
}

// A corner drawn at `place` that shows the given point of the whole picture.
Vertex corner(const Picture& picture, const Rect& kept, Vec2 point, Vec2 place)
{
    const double right = point.x - kept.left();
    const double down = kept.top() - point.y;
    const Vec2 stored = picture.rotated ? Vec2{kept.size.height - down, right} : Vec2{right, down};
    const Size image = picture.texture->size();
    return {float(place.x), float(place.y), float((picture.texels.origin.x + stored.x) / image.width),
        float((picture.texels.origin.y + stored.y) / image.height)};
}

// How one direction of a nine-slice is stretched: borders keep their size, or shrink together when they
// don't fit, and the middle fills the rest.
struct Stretch {
    double original, low, high; // the picture's length and its borders
    double from, length;        // where it is drawn

    double drawn(double point) const
    {
        const double borders = low + high;
        const double shrunk = borders > length && borders > 0 ? length / borders : 1;
        if (point <= low)
            return from + point * shrunk;
        if (point >= original - high)
            return from + length - (original - point) * shrunk;
        const double middle = (point - low) / (original - borders);
        return from + low * shrunk + middle * (length - borders * shrunk);
    }
};

struct Lines {
    std::array<double, 4> picture, drawn;
};

// The four lines that cut what trimming has left, and where they are drawn.
Lines slice(const Stretch& stretch, double keptFrom, double keptTo)
{
    const double first = std::clamp(stretch.low, keptFrom, keptTo);
    const double second = std::clamp(stretch.original - stretch.high, first, keptTo);
    Lines lines{{keptFrom, first, second, keptTo}, {}};
    for (std::size_t n = 0; n < 4; ++n)
        lines.drawn[n] = stretch.drawn(lines.picture[n]);
    return lines;
}

// Two triangles for each of the nine fields between 4 x 4 corners.
constexpr std::array<std::uint16_t, 54> nineFields = [] {
    std::array<std::uint16_t, 54> order{};
    std::size_t next = 0;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            for (const int step : {0, 1, 4, 1, 5, 4})
                order[next++] = std::uint16_t(row * 4 + column + step);
    return order;
}();

// Where the edge of a sector has to be drawn to: at both ends, and at every corner of the area in between.
// In shares of a full turn, clockwise from the top.
std::vector<double> sectorTurns(const Rect& area, Vec2 centre, double from, double to)
{
    std::vector<double> turns{from};
    for (const Vec2 corner : area.corners()) {
        const double turn = std::atan2(corner.x - centre.x, corner.y - centre.y) / (2 * std::numbers::pi);
        turns.push_back(turn < 0 ? turn + 1 : turn);
    }
    turns.push_back(to);
    std::erase_if(turns, [&](double turn) { return turn < from || turn > to; });
    std::ranges::sort(turns);
    return turns;
}

// The point of the area's edge that lies in this direction, clockwise from the top as seen from `centre`.
Vec2 edgePoint(const Rect& area, Vec2 centre, double turn)
{
    const double angle = turn * 2 * std::numbers::pi;
    const Vec2 way{std::sin(angle), std::cos(angle)};
    const double right = way.x > 0 ? area.right() - centre.x : centre.x - area.left();
    const double up = way.y > 0 ? area.top() - centre.y : centre.y - area.bottom();
    const double acrossX = std::abs(way.x) > 1e-9 ? right / std::abs(way.x) : 1e9;
    const double acrossY = std::abs(way.y) > 1e-9 ? up / std::abs(way.y) : 1e9;
    return centre + way * std::min(acrossX, acrossY);
}

}

bool Skin::load(std::string_view name, From from)
{
    const auto found = pictures::orSubstitute(name, from);
    if (found)
        set(*found);
    return found.has_value();
}

void Skin::set(const Picture& picture)
{
    shown = std::make_shared<const Picture>(picture);
}

Size Skin::size() const
{
    return shown ? shown->original : Size{};
}

void Skin::draw(Painter& painter, const Rect& area, const std::optional<Insets>& insets) const
{
    if (!shown || !shown->texture)
        return;
    if (!insets) {
        painter.picture(*shown, area);
        return;
    }
    const Rect kept = keptArea(*shown);
    const Size whole = shown->original;
    const Insets borders = *insets == Insets{}
        ? Insets{whole.width / 3, whole.height / 3, whole.width / 3, whole.height / 3}
        : *insets;
    const Lines across = slice(
        {whole.width, borders.left, borders.right, area.left(), area.size.width}, kept.left(), kept.right());
    const Lines up = slice({whole.height, borders.bottom, borders.top, area.bottom(), area.size.height},
        kept.bottom(), kept.top());
    std::array<Vertex, 16> corners;
    for (std::size_t row = 0; row < 4; ++row)
        for (std::size_t column = 0; column < 4; ++column)
            corners[row * 4 + column] = corner(*shown, kept, {across.picture[column], up.picture[row]},
                {across.drawn[column], up.drawn[row]});
    painter.triangles(*shown->texture, corners, nineFields);
}

void Skin::drawPart(Painter& painter, const Rect& part, const Rect& area) const
{
    if (!shown || !shown->texture || part.size.width <= 0 || part.size.height <= 0)
        return;
    const Rect kept = keptArea(*shown);
    const Rect seen = part.common(kept);
    if (seen.size.width <= 0 || seen.size.height <= 0)
        return;
    const Vec2 scale{area.size.width / part.size.width, area.size.height / part.size.height};
    const auto at = [&](double x, double y) {
        return corner(*shown, kept, {x, y},
            {area.left() + (x - part.left()) * scale.x, area.bottom() + (y - part.bottom()) * scale.y});
    };
    const std::array corners{at(seen.left(), seen.bottom()), at(seen.right(), seen.bottom()),
        at(seen.left(), seen.top()), at(seen.right(), seen.top())};
    static constexpr std::array<std::uint16_t, 6> order{0, 1, 2, 1, 3, 2};
    painter.triangles(*shown->texture, corners, order);
}

void Skin::drawSector(Painter& painter, const Rect& area, double from, double to) const
{
    if (!shown || !shown->texture || to <= from || shown->original.width <= 0 || shown->original.height <= 0)
        return;
    const Rect kept = keptArea(*shown);
    const Vec2 centre{shown->original.width / 2, shown->original.height / 2};
    const Vec2 scale{area.size.width / shown->original.width, area.size.height / shown->original.height};
    const auto at = [&](Vec2 point) {
        return corner(
            *shown, kept, point, {area.left() + point.x * scale.x, area.bottom() + point.y * scale.y});
    };
    std::vector<Vertex> corners{at(centre)};
    for (const double turn : sectorTurns(kept, centre, from, to))
        corners.push_back(at(edgePoint(kept, centre, turn)));
    std::vector<std::uint16_t> order;
    for (std::uint16_t n = 1; n + 1 < int(corners.size()); ++n)
        order.insert(order.end(), {0, n, std::uint16_t(n + 1)});
    painter.triangles(*shown->texture, corners, order);
}
