// A frame of a match: ten players, each in a clip of its own, before a cheering crowd. Of its 33 ms the
// game's thread may take 4 ("CPU"); "Time" also waits until the renderer has finished.
#include <cmath>

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "core/files.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "engine/stage.h"

namespace {

constexpr int players = 10, spectators = 120;

void addGround(Scene& scene)
{
    for (const char* name : {"Stadium.png", "Court-Floor-1.png"}) {
        const auto picture = Sprite::create(name);
        picture->setPosition(480, 320);
        scene.add(picture);
    }
}

// They jump out of time with each other.
void addCrowd(Scene& scene)
{
    const auto jump = [](Node& node, double progress) {
        node.setPosition(node.position().x, 500 + 10 * std::abs(std::sin(progress * 20 + node.tag())));
    };
    for (int place = 0; place < spectators; ++place) {
        const auto head = Sprite::create("Icon-Ball-Society-1-Background-ip.png");
        head->setScale(0.2);
        head->setPosition(place * 8, 500);
        head->run(act::forever(act::change(10, jump)));
        scene.add(head, 0, place);
    }
}

void addPlayers(Scene& scene)
{
    constexpr const char* clips[] = {"Run", "Dribble", "Shoot", "Pass", "stand"};
    for (int place = 0; place < players; ++place) {
        auto& player = scene.make<Skeleton>("First-Player.json", "First-Player.atlas", 0.4);
        player.setPosition(60 + place * 90, 120 + place % 3 * 80);
        player.play(clips[place % 5], true);
    }
}

void courtFrame(benchmark::State& state)
{
    files::start(BUILD_DIR "/kit", BUILD_DIR "/bench");
    stage::open({.headless = true});
    {
        const auto scene = std::make_shared<Scene>();
        addGround(*scene);
        addCrowd(*scene);
        addPlayers(*scene);
        stage::replace(scene);
    }
    stage::frame();
    for (auto _ : state) {
        stage::frame();
        glFinish();
    }
    stage::close();
}
BENCHMARK(courtFrame)->Unit(benchmark::kMillisecond);

}
