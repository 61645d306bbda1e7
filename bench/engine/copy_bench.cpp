// How long a screen full of list cells takes: copying them from a template, and drawing a frame while the
// list scrolls. There "CPU" is the game's own share; "Time" also waits until the renderer has finished.
#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "core/files.h"
#include "engine/pictures/pixels.h"
#include "engine/stage/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/image.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"

namespace {

// In scrollCells these make 70 rows of four.
constexpr int cells = 280;
constexpr Size cellSize{110, 130};

Picture square()
{
    const Size size{32, 32};
    // Four bytes a pixel, all 200, so the vector has to hold exactly width * height * 4 of them.
    const Pixels pixels{32, 32, std::vector<std::uint8_t>(32 * 32 * 4, 200)};
    return {textures::fromPixels(32, 32, pixels.rgba.data()), {{}, size}, false, {}, size,
        "9slice-Select-Activity-ip.png"};
}

// 20 widgets, as the card of a player has: a frame, a button, pictures and texts.
std::shared_ptr<Widget> makeCell()
{
    // Made once, so the twelve images below share a single texture.
    const Picture picture = square();
    auto cell = std::make_shared<Panel>(cellSize);
    auto& button = cell->make<Button>();
    button.setSize({100, 30});
    button.setPosition(55, 15);
    button.setText("查看");
    button.onTap([] {});
    // Three rows of four, 30 apart: i = 5 lands at x 40, y 50.
    for (int i = 0; i < 12; ++i) {
        auto& image = cell->make<Image>();
        image.setName("Image_Evaluate_Star_" + std::to_string(i));
        image.setPicture(picture);
        image.setPosition(10 + i % 4 * 30, 20 + i / 4 * 30);
    }
    for (int i = 0; i < 5; ++i) {
        auto& text = cell->make<TextLabel>("Lv." + std::to_string(i));
        text.setName("Label_Player_Attribute_" + std::to_string(i));
        text.setPosition(50, 20 + i * 20);
    }
    return cell;
}

// Declare it before any widgets: locals go in reverse order, so a cell and its texture are then
// freed while the stage is still open.
struct Stage {
    Stage()
    {
        files::start(BUILD_DIR "/kit", BUILD_DIR "/bench");
        stage::open({.headless = true});
        scene = std::make_shared<Scene>();
        stage::replace(scene);
        stage::frame();
    }
    ~Stage()
    {
        // Members outlive the destructor's body, so without this the reference would be held
        // beyond stage::close.
        scene.reset();
        stage::close();
    }
    std::shared_ptr<Scene> scene;
};

void copyCells(benchmark::State& state)
{
    const Stage stage;
    const auto cell = makeCell();
    for (auto _ : state) {
        std::vector<std::shared_ptr<Widget>> copies;
        // One allocation up front, so that the growth of the vector isn't measured along with the
        // copying.
        copies.reserve(cells);
        for (int i = 0; i < cells; ++i)
            copies.push_back(cell->clone());
        benchmark::DoNotOptimize(copies.data());
        // Freeing the copies is left out of the measurement.
        state.PauseTiming();
        copies.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(copyCells)->Unit(benchmark::kMillisecond);

void scrollCells(benchmark::State& state)
{
    const Stage stage;
    const auto cell = makeCell();
    auto& list = stage.scene->make<ScrollView>(Size{480, 400});
    // Rounded up, so that a last row that isn't full still gets its height: 281 cells would need
    // 71 rows.
    const int rows = (cells + 3) / 4;
    list.setInnerSize({480, rows * cellSize.height});
    for (int i = 0; i < cells; ++i) {
        const auto copy = cell->clone();
        // y counts from the bottom, so the first cell gets the highest place: i = 0 is at 0, 8970
        // and i = 279 at 360, 0.
        copy->setPosition(i % 4 * 120, (rows - 1 - i / 4) * cellSize.height);
        list.add(copy);
    }
    double percent = 0;
    for (auto _ : state) {
        // Moves the list before each frame, in half percents up to 100 and then back to 0.
        list.jumpTo({.x = {}, .y = percent = percent < 100 ? percent + 0.5 : 0});
        stage::frame();
        // Without this wait, drawing left over from one frame could be counted in a later one.
        glFinish();
    }
}
BENCHMARK(scrollCells)->Unit(benchmark::kMillisecond);

}
