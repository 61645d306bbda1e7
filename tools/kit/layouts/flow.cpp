/*
 * Lays out a tree of boxes by measuring from the inside out and placing from the outside in.
 * natural() and needed() call each other down the tree to find sizes; arrange() takes a box's
 * final size and gives each child a cell. place() joins the two: it measures the child, sets its
 * position and arranges it in turn, so one call of arrange() on the outermost box settles the
 * whole tree. While placing, distances are counted down from the top, but the resulting y counts
 * up from the bottom.
 */
#include "flow.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

// Three children with a gap of 10 need 20. The test also keeps count - 1 from wrapping round when
// there are none.
double gaps(std::size_t count, double gap)
{
    return count > 1 ? gap * static_cast<double>(count - 1) : 0;
}

double sum(const std::vector<double>& values)
{
    return std::accumulate(values.begin(), values.end(), 0.0);
}

// With 30 to spare the answers are 0, 15 and 30. A negative rest, from a child larger than its
// cell, makes a centred child stick out equally at both ends.
double atSide(Side side, double free)
{
    return side == Side::low ? 0 : side == Side::centre ? free / 2 : free;
}

}

std::vector<FlowBox*> FlowBox::flowing() const
{
    std::vector<FlowBox*> result = inside();
    std::erase_if(result, [](const FlowBox* child) { return child->free; });
    return result;
}

// A stated width wins; the offered room counts only for a box that fills. Content is measured only
// when width or height is still open. Scaling comes last and uses the absolute value, so a
// mirrored box keeps a positive size.
Extent FlowBox::natural(std::optional<double> room) const
{
    const std::optional<double> across = width ? width : fillX ? room : std::nullopt;
    Extent own{across.value_or(0), height.value_or(0)};
    if (!across || !height) {
        const Extent wanted = needed(across);
        own = {across.value_or(wanted.width), height.value_or(wanted.height)};
    }
    return {own.width * std::abs(scaleX), own.height * std::abs(scaleY)};
}

// With margins. Those that fill share what the others leave.
std::vector<double> FlowBox::widthsInRow(const std::vector<FlowBox*>& row, std::optional<double> room) const
{
    std::vector<double> widths;
    for (const FlowBox* child : row)
        widths.push_back((child->fillX ? 0 : child->natural().width) + child->margin.across());
    const auto filling = std::ranges::count_if(row, [](const FlowBox* child) { return child->fillX; });
    if (room && filling > 0) {
        // For example, in a room of 300 with gaps of 10, children of 50 and 40 and one that fills,
        // the last gets 300 - 90 - 20 = 190. Margins of filling children are already in the sum,
        // and the share never falls below 0.
        const double share
            = std::max(0.0, *room - sum(widths) - gaps(row.size(), gapX)) / static_cast<double>(filling);
        for (std::size_t n = 0; n < row.size(); ++n)
            widths[n] += row[n]->fillX ? share : 0;
    }
    return widths;
}

// What the children and the own content need.
Extent FlowBox::needed(std::optional<double> room) const
{
    const std::vector<FlowBox*> children = flowing();
    const Extent own = content(room);
    if (children.empty())
        return own;
    const std::optional<double> inside = room ? std::optional(*room - pad.across()) : std::nullopt;
    Extent all;
    if (flow == Flow::row) {
        // Widths are settled before heights, because a text's height depends on the width it gets.
        const std::vector<double> widths = widthsInRow(children, inside);
        for (std::size_t n = 0; n < children.size(); ++n)
            all.height = std::max(all.height,
                children[n]->natural(widths[n] - children[n]->margin.across()).height
                    + children[n]->margin.along());
        all.width = sum(widths) + gaps(children.size(), gapX);
    } else {
        double lowest = 0;
        for (const FlowBox* child : children) {
            // Children of a grid are measured without a given width, as the width of a column
            // isn't known yet.
            const std::optional<double> given = inside && flow != Flow::grid
                ? std::optional(*inside - child->margin.across())
                : std::nullopt;
            const Extent one = child->natural(given);
            all.width = std::max(all.width, one.width + child->margin.across());
            all.height = std::max(all.height, one.height + child->margin.along());
            lowest += one.height + child->margin.along();
        }
        if (flow == Flow::column)
            all.height = lowest + gaps(children.size(), gapY);
        if (flow == Flow::grid) {
            const std::size_t across
                = std::min<std::size_t>(static_cast<std::size_t>(columns), children.size());
            // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
            const std::size_t down = (children.size() + static_cast<std::size_t>(columns) - 1)
                / static_cast<std::size_t>(columns);
            all = {all.width * static_cast<double>(across) + gaps(across, gapX),
                all.height * static_cast<double>(down) + gaps(down, gapY)};
        }
    }
    // The box's own content and its children lie upon each other, so the larger of the two
    // decides.
    return {std::max(all.width + pad.across(), own.width), std::max(all.height + pad.along(), own.height)};
}

// Into a cell whose upper left corner is given, counted from the upper left corner of the padded inside.
void FlowBox::place(
    FlowBox& child, double left, double top, const Extent& cell, Side across, Side along) const
{
    const Extent room{cell.width - child.margin.across(), cell.height - child.margin.along()};
    const Extent wanted = child.natural(room.width);
    const Extent taken{child.fillX ? room.width : wanted.width, child.fillY ? room.height : wanted.height};
    const double fromLeft = pad.left + left + child.margin.left + atSide(across, room.width - taken.width);
    if (!child.free) // what is free may be as large as it likes
        child.lacks({taken.width - room.width, taken.height - room.height});
    // Sides count from below, hence the turn: with 60 to spare, a child at the low side gets 60
    // above it, one at the high side 0.
    const double above = room.height - taken.height - atSide(along, room.height - taken.height);
    const double fromTop = pad.top + top + child.margin.top + above;
    // Whole points keep the pictures sharp.
    child.x = std::round(fromLeft);
    // Turns the distance from the top into one from the bottom: in an inside 200 high, a child 40
    // high and 30 from the top gets y = 130.
    child.y = std::round(inner.height - fromTop - taken.height);
    child.grows = across;
    // Undoes the scaling of natural(): a child that takes 100 at scale 0.5 arranges its own inside
    // in 200.
    child.arrange({taken.width / std::abs(child.scaleX), taken.height / std::abs(child.scaleY)});
}

// Keeps the largest lack in each direction. Negative values mean room to spare and change nothing,
// as both start at 0. arrange() doesn't clear it, so a second call adds to what the first found.
void FlowBox::lacks(const Extent& more)
{
    missing = {std::max(missing.width, more.width), std::max(missing.height, more.height)};
}

void FlowBox::arrangeLine()
{
    const std::vector<FlowBox*> line = flowing();
    const Extent room{inner.width - pad.across(), inner.height - pad.along()};
    if (flow == Flow::row) {
        const std::vector<double> widths = widthsInRow(line, room.width);
        // A space is a child that fills the width but has neither children nor content of its own.
        const auto isSpace = [](const FlowBox* child) {
            return child->fillX && child->inside().empty() && child->content({}).width == 0;
        };
        lacks({sum(widths) + gaps(line.size(), gapX) - room.width, 0});
        double left = 0;
        for (std::size_t n = 0; n < line.size(); ++n) {
            const Side side = line[n]->sideY.value_or(childSide.value_or(Side::centre));
            place(*line[n], left, 0, {widths[n], room.height}, Side::low, side);
            // Texts behind a space stand at the right end, and so grow to the left.
            const bool behind
                = std::any_of(line.begin(), line.begin() + static_cast<std::ptrdiff_t>(n), isSpace);
            const bool before
                = std::any_of(line.begin() + static_cast<std::ptrdiff_t>(n), line.end(), isSpace);
            // Has to follow place(), which sets this to the side it was given. Without a stated
            // side, a text between two spaces grows from its centre, one after the last space to
            // the left, the others to the right.
            line[n]->grows = line[n]->sideX.value_or(behind ? before ? Side::centre : Side::high : Side::low);
            left += widths[n] + gapX;
        }
        return;
    }
    std::vector<double> heights;
    for (const FlowBox* child : line)
        heights.push_back((child->fillY ? 0 : child->natural(room.width - child->margin.across()).height)
            + child->margin.along());
    const auto filling = std::ranges::count_if(line, [](const FlowBox* child) { return child->fillY; });
    // When the children need too much, nothing is left to share, and they run over the lower end.
    // The lack is noted in the next line.
    const double needs = sum(heights) + gaps(line.size(), gapY), left = std::max(0.0, room.height - needs);
    lacks({0, needs - room.height});
    double top = 0;
    for (std::size_t n = 0; n < line.size(); ++n) {
        // The division is reached only for a child that fills, so the count is at least 1.
        const double taken = heights[n] + (line[n]->fillY ? left / static_cast<double>(filling) : 0);
        place(*line[n], 0, top, {room.width, taken},
            line[n]->sideX.value_or(childSide.value_or(Side::centre)), Side::centre);
        top += taken + gapY;
    }
}

void FlowBox::arrangeGrid()
{
    const std::vector<FlowBox*> cells = flowing();
    Extent cell;
    // All cells get the size of the widest and the highest child, margins included.
    for (const FlowBox* child : cells) {
        const Extent one = child->natural();
        cell = {std::max(cell.width, one.width + child->margin.across()),
            std::max(cell.height, one.height + child->margin.along())};
    }
    // One filling child is enough to spread the columns over the full width: 320 with 3 columns
    // and gaps of 10 gives (320 - 20) / 3 = 100 each.
    if (std::ranges::any_of(cells, [](const FlowBox* child) { return child->fillX; }))
        cell.width = (inner.width - pad.across() - gaps(static_cast<std::size_t>(columns), gapX)) / columns;
    for (std::size_t n = 0; n < cells.size(); ++n) {
        // Cells fill row by row: with 3 columns, the child with n = 4 stands in column 1 of row 1,
        // both counted from 0.
        const double column = static_cast<double>(n % static_cast<std::size_t>(columns));
        const double row = static_cast<double>(n / static_cast<std::size_t>(columns));
        place(*cells[n], column * (cell.width + gapX), row * (cell.height + gapY), cell,
            cells[n]->sideX.value_or(Side::centre), cells[n]->sideY.value_or(Side::centre));
    }
}

void FlowBox::arrange(const Extent& room)
{
    // The inside must be final before a child is placed, since place() counts y from its height.
    // It is larger than the box only in a direction that scrolls.
    size = inner = room;
    if (scrollsX || scrollsY) {
        const Extent wanted = needed(scrollsX ? std::nullopt : std::optional(room.width));
        inner = {scrollsX ? std::max(room.width, wanted.width) : room.width,
            scrollsY ? std::max(room.height, wanted.height) : room.height};
    }
    if (flow == Flow::grid)
        arrangeGrid();
    else if (flow != Flow::stack)
        arrangeLine();
    for (FlowBox* child : inside())
        if (child->free || flow == Flow::stack) {
            // The padding is for what flows; a badge in the corner keeps only its own margin.
            const Edges edge = child->free ? Edges{} : pad;
            const Extent area{inner.width - edge.across(), inner.height - edge.along()};
            // place() adds the padding itself, so it is subtracted here first: a free child starts
            // at 0, one in a stack at the padding.
            place(*child, edge.left - pad.left, edge.top - pad.top, area,
                child->sideX.value_or(childSide.value_or(Side::centre)), child->sideY.value_or(Side::centre));
        }
}
