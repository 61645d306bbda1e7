// Draws the clips of a figure or effect of the built asset package into a PNG, each as a row of eight
// moments: render_skeleton NAME OUT.png [SCALE [CLIP...]]
#include <algorithm>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <memory>
#include <string>
#include <vector>

#include "core/files.h"
#include "core/json.h"
#include "engine/sprites/skeleton.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "render.h"

namespace {

// Reads the names and lengths of the clips from the figure's JSON, then puts a separate figure
// into each cell, stopped at its moment. The package has to be open before the JSON is read, and
// the clips have to be known before the stage opens, since each of them adds a row of 260 pixels
// to its height.
constexpr int moments = 8;
constexpr int cellWidth = 160, cellHeight = 260; // pixels
constexpr double ground = 0.15;                  // of a cell's height lies below the figure's 0,0

struct Clip {
    std::string name;
    double length;
};

// Keeps the order of the file, not that of the command line, and passes over names that it doesn't
// find. A file that is absent or doesn't parse gives no clips, which main reports.
std::vector<Clip> clipsOf(const std::string& name, const std::vector<std::string>& wanted)
{
    const json::Parsed data = json::parse(files::read(name + ".json").value_or(""));
    std::vector<Clip> clips;
    const Value all = data.value ? (*data.value)["clips"] : Value();
    for (const auto& [clip, content] : all.fields()) {
        // The later of this and the last key counts: with a length of 1 and a last key at 1.5 the
        // clip gets 1.5.
        double length = content["length"].number();
        // Without a length of its own a clip lasts to its last key.
        for (const std::string_view kind : {"bones", "slots"})
            for (const Value& target : content[kind])
                for (const Value& track : target)
                    length = std::max(length, track.at(track.size()).at(1).number());
        if (wanted.empty() || std::ranges::find(wanted, clip) != wanted.end())
            clips.push_back({std::string(clip), length});
    }
    return clips;
}

std::shared_ptr<Scene> sceneWith(const std::string& name, const std::vector<Clip>& clips, double scale)
{
    auto scene = std::make_shared<Scene>("skeleton");
    scene->add(std::make_shared<ColourLayer>(Colour{60, 72, 110}));
    for (std::size_t row = 0; row < clips.size(); ++row)
        for (int moment = 0; moment < moments; ++moment) {
            auto figure = std::make_shared<Skeleton>(name + ".json", name + ".atlas", scale);
            // Without this the frames that savePicture() runs could move the figure on from its
            // moment.
            figure->runByItself(false);
            figure->play(clips[row].name, true);
            // A clip of 2 seconds is shown at 0, 0.25 and so on to 1.75; its end is left out,
            // where the loop begins again.
            figure->advance(clips[row].length * moment / moments);
            // The first clip stands on top: of three, row 0 is at 2.15 * 260 = 559 and row 2 at
            // 0.15 * 260 = 39.
            figure->setPosition(
                (moment + 0.5) * cellWidth, (double(clips.size() - row) - 1 + ground) * cellHeight);
            scene->add(figure);
        }
    return scene;
}

}

int main(int count, char** arguments)
{
    if (count < 3) {
        std::cerr << "usage: render_skeleton NAME OUT.png [SCALE [CLIP...]]\n";
        return 2;
    }
    try {
        const std::string name = arguments[1];
        const double scale = count > 3 ? std::atof(arguments[3]) : 0.4;
        render::openPackage("render_skeleton");
        // The min() keeps the range empty, not reversed, when no scale is given: count is 3 then,
        // and both ends are arguments + 3.
        const std::vector<Clip> clips = clipsOf(name, {arguments + std::min(count, 4), arguments + count});
        if (clips.empty())
            throw std::runtime_error("there is no " + name + ".json with such a clip");
        const int width = moments * cellWidth, height = static_cast<int>(clips.size()) * cellHeight;
        stage::open({.width = width,
            .height = height,
            .headless = true,
            .designWidth = double(width),
            .designHeight = double(height)});
        render::savePicture(sceneWith(name, clips, scale), arguments[2]);
        stage::close();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
