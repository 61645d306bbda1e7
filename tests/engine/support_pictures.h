// For tests of what is drawn: an open stage, a package folder of their own, and pixels to look at.
#pragma once

#include <algorithm>
#include <filesystem>
#include <ostream>

#include <gtest/gtest.h>

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/painter.h"
#include "engine/pictures/program.h"
#include "engine/sprites/canvas.h"
#include "engine/support.h"

// Channels go from 0 to 255. They are ints so that a failed comparison prints numbers, not
// characters.
struct Rgba {
    int red, green, blue, alpha = 255;
    friend bool operator==(const Rgba&, const Rgba&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Rgba& c)
    {
        return out << '(' << c.red << ' ' << c.green << ' ' << c.blue << ' ' << c.alpha << ')';
    }
};

constexpr Rgba red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white{255, 255, 255}, black{0, 0, 0},
    clear{0, 0, 0, 0};

// The pixel whose lower left corner is at the point, counted from the lower left as everywhere.
inline Rgba at(const Pixels& pixels, int x, int y)
{
    // Rows are stored from the top, four bytes a pixel, so y is turned over: in an image of 96 x
    // 64 the point 0, 0 is in row 63 and starts at byte 63 * 96 * 4 = 24192. The point must lie
    // inside the image.
    const auto* const p = &pixels.rgba[std::size_t((pixels.height - 1 - y) * pixels.width + x) * 4];
    return {p[0], p[1], p[2], p[3]};
}

// Takes width * height colours, row by row from the top, each row from the left.
inline Pixels image(int width, int height, const std::vector<Rgba>& fromTop)
{
    Pixels result{width, height, {}};
    for (const Rgba& c : fromTop)
        for (const int channel : {c.red, c.green, c.blue, c.alpha})
            result.rgba.push_back(std::uint8_t(channel));
    return result;
}

inline TexturePtr textureOf(const Pixels& pixels)
{
    return textures::fromPixels(pixels.width, pixels.height, pixels.rgba.data());
}

inline Picture pictureOf(const Pixels& pixels)
{
    const Size size{double(pixels.width), double(pixels.height)};
    // The area starts at 0, 0 and is as large as the image, so the picture takes in the whole
    // texture.
    return {textureOf(pixels), {{0, 0}, size}, false, {}, size, ""};
}

class PicturesTest : public StageTest {
protected:
    PicturesTest()
        : StageTest(small)
    {
        stage::drawFrames(true);
        // Tests that run in one process share this folder name, so each begins by clearing it.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder + "package");
        files::start(folder + "package", folder + "writable");
        logging::setListener([this](std::string_view line) { log += std::string(line) + "\n"; });
        // The package folder starts without shaders; they come from the project's own assets.
        files::appendSearchPath(std::filesystem::absolute(PROJECT_DIR "/assets/shaders").string());
    }

    // Runs after TearDown has closed the stage. The listener writes to log, so it has to go before
    // that member does.
    ~PicturesTest() override
    {
        logging::setListener({});
        files::forget();
        std::filesystem::remove_all(folder);
    }

    void put(const std::string& name, const std::string& bytes) const
    {
        std::filesystem::create_directories(std::filesystem::path(folder + "package/" + name).parent_path());
        // A failed ASSERT leaves only this method; the test that called it goes on.
        ASSERT_TRUE(files::writeExact(folder + "package/" + name, bytes));
    }

    void put(const std::string& name, const Pixels& pixels) const { put(name, pixels.toPng()); }

    // The node on a transparent image, placed as in a parent of that size.
    static Pixels drawn(Node& node, int width, int height)
    {
        Canvas canvas(width, height);
        canvas.draw(node);
        return canvas.pixels();
    }

    // Static, because the base class takes it before the other members of this class exist.
    static inline const stage::Settings small{
        .width = 96, .height = 64, .headless = true, .title = "", .designWidth = 96, .designHeight = 64};
    // The process id keeps test processes that run side by side out of each other's files.
    const std::string folder = testing::TempDir() + "pictures_" + std::to_string(getpid()) + "/";
    std::string log;
};
