/*
 * Packs pictures into one sheet and describes it in a property list. arrange trims each picture to
 * its used box, sorts the boxes by height, chooses a width and lets layOut place them before
 * copying the pixels. pack then turns the same spots into list entries, so the list and the
 * picture have to come from one arrange call.
 */
#include "sheet.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "core/text.h"

using sheet::Spot;

namespace {

constexpr int gap = 2;        // clear points that keep neighbours apart when they are drawn scaled
constexpr int largest = 4096; // what every graphics card takes

// Fills rows with pictures, the tallest first, and answers the height that they need.
double layOut(std::vector<Spot>& spots, double width)
{
    double x = gap, y = gap, row = 0;
    for (Spot& spot : spots) {
        // At width 64, a box 30 wide sits at 2 and the next would start at 34; 34 + 30 + 2 is over
        // 64, so it opens a new row.
        if (x + spot.used.width + gap > width) {
            x = gap;
            y += row + gap;
            row = 0;
        }
        spot.x = x;
        spot.y = y;
        x += spot.used.width + gap;
        row = std::max(row, spot.used.height);
    }
    return y + row + gap;
}

std::string escaped(const std::string& name)
{
    // The ampersand goes first, or the one in a fresh "&lt;" would be escaped again.
    return text::replace(text::replace(name, "&", "&amp;"), "<", "&lt;");
}

std::string entry(const Spot& spot)
{
    const auto numbers = [](std::initializer_list<double> values) {
        std::string line;
        for (const double value : values)
            line += (line.empty() ? "" : " ") + text::number(value);
        return line;
    };
    // How far the trimmed part's centre lies from the whole picture's: 20 used from 10 on, in a
    // width of 64, gives 10 + 10 - 32 = -12. The vertical one is turned round, so that up is
    // positive.
    const double offsetX = spot.used.x + spot.used.width / 2 - spot.width / 2;
    const double offsetY = spot.height / 2 - spot.used.y - spot.used.height / 2;
    return "<key>" + escaped(spot.name) + "</key><dict><key>area</key><string>"
        + numbers({spot.x, spot.y, spot.used.width, spot.used.height}) + "</string><key>trim</key><string>"
        + numbers({offsetX, offsetY}) + "</string><key>size</key><string>"
        + numbers({spot.width, spot.height}) + "</string></dict>\n";
}

}

namespace sheet {

Sheet arrange(const Pictures& pictures)
{
    std::vector<Spot> spots;
    std::map<std::string_view, const Canvas*> canvases;
    double area = 0, widest = 0;
    for (const auto& [name, picture] : pictures) {
        spots.push_back({name, double(picture.width()), double(picture.height()), picture.used()});
        // The keys point into the names in pictures, which stay put while the spots are sorted and
        // moved. Names must differ, or the last picture is drawn for all its namesakes.
        canvases[name] = &picture;
        area += (spots.back().used.width + gap) * (spots.back().used.height + gap);
        widest = std::max(widest, spots.back().used.width + gap * 2);
    }
    std::ranges::stable_sort(spots, std::greater(), [](const Spot& spot) { return spot.used.height; });
    // Aims at a square with 4 percent to spare, rounded up to a multiple of 64: an area of 10000
    // gives 102, then 128.
    const double width = std::clamp(std::ceil(std::sqrt(area * 1.04) / 64) * 64, widest, double(largest));
    const double height = layOut(spots, width);
    if (height > largest)
        throw std::runtime_error("too many pictures for one sheet");

    Canvas whole(static_cast<int>(width), static_cast<int>(height));
    for (const Spot& spot : spots) {
        const Canvas::Keep state = whole.keep();
        whole.box(spot.x, spot.y, spot.used.width, spot.used.height).clip();
        // Shifted so that the used part's corner meets its spot; the clip, renewed for each
        // picture, protects the neighbours.
        whole.draw(*canvases[spot.name], spot.x - spot.used.x, spot.y - spot.used.y);
    }
    return {std::move(whole), std::move(spots)};
}

std::vector<PackageFile> pack(const std::string& name, const Pictures& pictures)
{
    const Sheet sheet = arrange(pictures);
    std::string list;
    for (const Spot& spot : sheet.spots)
        list += entry(spot);
    const std::string picture = name.substr(0, name.rfind('.')) + ".png";
    const std::string file = picture.substr(picture.rfind('/') + 1);
    return {{name,
                "<plist><dict><key>picture</key><string>" + escaped(file)
                    + "</string><key>frames</key><dict>\n" + list + "</dict></dict></plist>\n"},
        {picture, sheet.picture.png()}};
}

}
