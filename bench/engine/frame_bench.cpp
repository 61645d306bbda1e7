// What a frame costs with 1,000 nodes on stage: an idle one, and one that has to be drawn anew.
#include <cstdint>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/pictures/painter.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"

namespace {

// Lets the walk over the tree be measured without the drawing.
class BlindPainter : public Painter {
public:
    void picture(const Picture&, const Rect&) override { }
    void triangles(const Texture&, std::span<const Vertex>, std::span<const std::uint16_t>) override { }
    void fill(const Polygon&, Colour, int) override { }
    void pushClip(const Polygon&, bool) override { }
    void popClip() override { }
    Rect visibleArea() const override { return {{0, 0}, {960, 640}}; }
};

// Panels of ten parts each, as screens are built.
std::shared_ptr<Scene> screen()
{
    auto scene = std::make_shared<Scene>();
    for (int panel = 0; panel < 91; ++panel) {
        Node& parent = scene->make<Node>();
        parent.setPosition(panel * 10, panel * 6);
        for (int part = 0; part < 10; ++part) {
            Node& child = parent.make<Node>();
            child.setSize({20, 20});
            child.setPosition(part * 20, 10);
        }
    }
    return scene;
}

void idleFrame(benchmark::State& state)
{
    stage::open({.headless = true});
    stage::replace(screen());
    stage::frame();
    for (auto _ : state)
        stage::frame();
    stage::close();
}
BENCHMARK(idleFrame)->Unit(benchmark::kMicrosecond);

// The same when every frame has to be drawn, with a picture in each of the 1,000 nodes.
void redrawnFrame(benchmark::State& state)
{
    stage::open({.headless = true});
    const std::vector<std::uint8_t> pixels(20 * 20 * 4, 255);
    Picture picture;
    picture.texture = textures::fromPixels(20, 20, pixels.data());
    picture.texels = {{0, 0}, {20, 20}};
    picture.original = {20, 20};
    const auto scene = std::make_shared<Scene>();
    for (int i = 0; i < 1000; ++i)
        scene->make<Sprite>(picture).setPosition(i % 40 * 24, i / 40 * 25);
    stage::replace(scene);
    stage::frame();
    for (auto _ : state) {
        stage::invalidate();
        stage::frame();
    }
    stage::close();
}
BENCHMARK(redrawnFrame)->Unit(benchmark::kMicrosecond);

void walkOverTheTree(benchmark::State& state)
{
    const auto scene = screen();
    BlindPainter painter;
    for (auto _ : state)
        painting::paint(*scene, painter, {});
}
BENCHMARK(walkOverTheTree)->Unit(benchmark::kMicrosecond);

void thousandUpdates(benchmark::State& state)
{
    stage::open({.headless = true});
    const auto scene = std::make_shared<Scene>();
    for (int i = 0; i < 1000; ++i)
        scene->make<Node>().everyFrame([] {});
    stage::replace(scene);
    stage::frame();
    for (auto _ : state)
        stage::frame();
    stage::close();
}
BENCHMARK(thousandUpdates)->Unit(benchmark::kMicrosecond);

}
