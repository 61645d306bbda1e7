// Draws the effects of the built asset package into PNGs, to be looked at side by side:
// render_effects OUT.png            all of them, in the middle of their clips, as OUT-1.png, OUT-2.png ...
// render_effects OUT.png NAME...    what these creators make, each as a row of eight moments; "create" may be
//                                   left out, as there
#include <algorithm>
#include <cmath>
#include <exception>
#include <iostream>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/sprites/canvas.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/texts/label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/samples.h"
#include "render.h"

namespace {

// Lays effects out on pages of 48 cells, each with a caption. For each sample the code measures
// how long its clip lasts, makes fresh effects that are advanced to the wanted shares of that
// length, and finds one scale at which they all fit. The cells gather in draw(), which saves a
// page when another cell would no longer fit, and the rest at the end. Creators that are named get
// eight moments, which is one row; without names each effect shows a single one.
constexpr int columns = 8, rows = 6;                // of a picture
constexpr double cellWidth = 210, cellHeight = 160; // pixels, caption included
constexpr double captionHeight = 16, margin = 4;    // pixels
constexpr double middle = 0.55;                     // of a clip: most have unfolded and not yet gone
constexpr double step = 1.0 / 30, longestClip = 20; // seconds
constexpr int fieldWidth = 1136, fieldHeight = 640; // points: what an effect may fill

// The effect already stands at its moment, and the scale is shared by all moments of its clip. The
// backdrop may be null.
struct Cell {
    std::string caption;
    EffectPtr effect;
    std::shared_ptr<Sprite> backdrop; // what the effect lies on in the game, where it has to fit that
    double scale = 1;
};

std::shared_ptr<Sprite> backdropOf(std::string_view creator)
{
    return creator == "createButtonNormal1" ? Sprite::create("Button-Blue-Normal.png")
        : creator == "createButtonNormal2"  ? Sprite::create("Button-Stage-Normal-ip.png")
        : creator == "createSelectItem"     ? Sprite::create("Frame-Quality-blue.png")
                                            : nullptr;
}

// Plays a fresh effect in steps of 1/30 second until its skeleton reports a completed clip, so the
// result can be up to one step too long. A clip that never completes is given up at about 20
// seconds, without which the loop wouldn't end.
double lengthOf(const cFX::Sample& sample, std::size_t which)
{
    const EffectPtr effect = sample.make()[which];
    bool passed = false;
    effect->skeleton.onEvent(
        [&](const SkeletonEvent& event) { passed |= event.type == SkeletonEvent::Type::complete; });
    double length = 0;
    for (; !passed && length < longestClip; length += step)
        effect->skeleton.advance(step);
    return length;
}

// The largest at which the effect fits into a cell; one for all moments of a clip.
double fittingScale(Canvas& field, const std::vector<EffectPtr>& moments)
{
    double x = 40, y = 30; // half of the least size
    for (const EffectPtr& effect : moments) {
        field.clear();
        // In the middle of the field, so that the distances measured below count from the effect's
        // own position to either side.
        effect->setPosition(fieldWidth / 2.0, fieldHeight / 2.0);
        field.draw(*effect);
        const Pixels pixels = field.pixels();
        // The fourth byte of a pixel is its alpha. Pixels of 24 or less don't count, so that a
        // faint glow can't shrink the whole effect.
        for (int row = 0; row < pixels.height; ++row)
            for (int column = 0; column < pixels.width; ++column)
                if (pixels.rgba[(std::size_t(row) * std::size_t(pixels.width) + std::size_t(column)) * 4 + 3]
                    > 24) {
                    x = std::max(x, std::abs(column - fieldWidth / 2.0));
                    y = std::max(y, std::abs(row - fieldHeight / 2.0));
                }
    }
    // A cell leaves 101 pixels to each side of its middle and 68 above and below. An effect that
    // reaches 202 points sideways and 100 up gets min(1.25, 0.5, 0.68) = 0.5; a small one grows to
    // 1.25 at most.
    return std::min({1.25, (cellWidth / 2 - margin) / x, ((cellHeight - captionHeight) / 2 - margin) / y});
}

// The creator without its "create", and the clip where that says more.
std::string captionOf(const cFX::Sample& sample, const Effect& effect)
{
    const std::string_view creator = sample.creator.substr(sample.creator.starts_with("create") ? 6 : 0);
    const std::string& clip = effect.skeleton.clip();
    // With the space between them, creator and clip take up to 33 characters; beyond that the clip
    // is dropped.
    const bool isLong = clip == "animation" || creator.size() + clip.size() > 32;
    return std::string(creator) + (isLong ? "" : ' ' + clip);
}

// Calls make() anew for each moment, because one effect can't stand at several moments on the same
// page. A sample may make several effects, and `which` picks the same one out of each call.
std::vector<Cell> cellsOf(const cFX::Sample& sample, Canvas& field, const std::vector<double>& shares)
{
    std::vector<Cell> cells;
    const std::size_t count = sample.make().size();
    for (std::size_t which = 0; which < count; ++which) {
        const double length = lengthOf(sample, which);
        std::vector<EffectPtr> moments;
        for (const double share : shares) {
            moments.push_back(sample.make()[which]);
            // The clip starts again without a listener, so that advancing it sets off nothing that
            // hangs on its events.
            moments.back()->skeleton.onEvent({});
            moments.back()->skeleton.play(moments.back()->skeleton.clip(), true);
            // Of a clip of 2 seconds the single share 0.55 shows 1.1 s; the eight shares show
            // 0.125, 0.375 and so on to 1.875 s.
            moments.back()->skeleton.advance(length * share);
        }
        const double scale = fittingScale(field, moments);
        for (const EffectPtr& moment : moments)
            cells.push_back({captionOf(sample, *moment), moment, backdropOf(sample.creator), scale});
    }
    return cells;
}

// Clips what it holds, since pixels too faint for fittingScale() may still reach over the edge
// into other cells and captions.
std::shared_ptr<Node> windowOf(const Cell& cell)
{
    const double width = cellWidth - margin, height = cellHeight - captionHeight - margin;
    auto window = std::make_shared<ClipNode>(Polygon{{0, 0}, {width, 0}, {width, height}, {0, height}});
    window->setAnchor({0, 0});
    auto& ground = window->make<ColourLayer>(Colour{58, 70, 110});
    ground.setSize({width, height});
    ground.setAnchor({0, 0});
    // The backdrop is added first and so lies under the effect.
    for (const std::shared_ptr<Node>& node :
        {std::shared_ptr<Node>(cell.backdrop), std::shared_ptr<Node>(cell.effect)})
        if (node) {
            // Multiplied, not set, so that a scale which the node already has is kept in
            // proportion.
            node->setScale(node->scaleX() * cell.scale);
            node->setPosition(width / 2, height / 2);
            window->add(node);
        }
    return window;
}

void savePage(const std::vector<Cell>& cells, const std::string& file)
{
    auto scene = std::make_shared<Scene>("effects");
    scene->add(std::make_shared<ColourLayer>(Colour{34, 40, 66}));
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Cell& cell = cells[i];
        // y grows upwards while cells are read from the top: cell 0 stands at y = 800, cell 8 at
        // 640 and cell 47 at the bottom right.
        const double x = double(i % columns) * cellWidth,
                     y = double(rows - 1 - int(i / columns)) * cellHeight;
        const std::shared_ptr<Node> window = windowOf(cell);
        window->setPosition(x + margin / 2, y + captionHeight);
        scene->add(window);
        auto caption = std::make_shared<Label>(cell.caption, TextStyle{.size = 11});
        caption->setPosition(x + cellWidth / 2, y + captionHeight / 2);
        scene->add(caption);
    }
    render::savePicture(scene, file);
}

// Keeps the order of the names, and one given twice is drawn twice. An unknown name throws before
// the first page is saved.
std::vector<cFX::Sample> samplesOf(const std::vector<std::string>& names)
{
    const std::vector<cFX::Sample>& all = cFX::samples();
    std::vector<cFX::Sample> found;
    for (const std::string& name : names) {
        const auto isIt = [&](const cFX::Sample& sample) {
            return sample.creator == name || sample.creator == "create" + name;
        };
        const auto sample = std::ranges::find_if(all, isIt);
        if (sample == all.end())
            throw std::runtime_error("There is no effect " + name);
        found.push_back(*sample);
    }
    return names.empty() ? all : found;
}

void draw(const std::string& file, const std::vector<std::string>& wanted)
{
    std::vector<double> shares{middle};
    if (!wanted.empty()) {
        shares.clear();
        for (int moment = 0; moment < columns; ++moment)
            shares.push_back((moment + 0.5) / columns);
    }
    Canvas field(fieldWidth, fieldHeight);
    std::vector<Cell> cells;
    int page = 0;
    // OUT.png gives OUT-1.png, then OUT-2.png. Clearing the cells makes room for the next page.
    const auto turnPage = [&] {
        savePage(cells, file.substr(0, file.rfind('.')) + '-' + std::to_string(++page) + ".png");
        cells.clear();
    };
    for (const cFX::Sample& sample : samplesOf(wanted))
        for (Cell& cell : cellsOf(sample, field, shares)) {
            // The page is turned when the next cell comes, not as soon as it is full; otherwise
            // exactly 48 cells would be followed by an empty page from the last turnPage(). As 48
            // is a multiple of eight, the row of a named effect isn't split between pages.
            if (cells.size() == columns * rows)
                turnPage();
            cells.push_back(std::move(cell));
        }
    turnPage();
}

}

int main(int count, char** arguments)
{
    if (count < 2) {
        std::cerr << "usage: render_effects OUT.png [NAME...]\n";
        return 2;
    }
    try {
        render::openPackage("render_effects");
        // The design size equals the size in pixels, 1680 by 960, so a point is a pixel and the
        // constants above hold for both.
        stage::open({.width = int(columns * cellWidth),
            .height = int(rows * cellHeight),
            .headless = true,
            .designWidth = columns * cellWidth,
            .designHeight = rows * cellHeight});
        global_data::load();
        draw(arguments[1], {arguments + 2, arguments + count});
        stage::close();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
