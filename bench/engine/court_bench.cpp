// A frame of a match: ten players, each in a clip of its own, before a cheering crowd. Of its 33 ms the
// game's thread may take 4 ("CPU"); "Time" also waits until the renderer has finished.
#include <utility>

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "core/files.h"
#include "engine/sprites/canvas.h"
#include "engine/sprites/skeleton.h"
#include "engine/stage/stage.h"

namespace {

constexpr int players = 10;
constexpr double size = 0.5; // at which the crowd can be seen, too

// The stands and the floor are painted once, as nothing in them moves.
void addGround(Scene& scene)
{
    Canvas canvas(960, 640);
    for (const auto& [name, atlas] :
        {std::pair("stadium.json", "stadium.atlas"), {"pitch_jrv_30.json", "all_pitch_img.atlas"}}) {
        Skeleton part(name, atlas, size);
        part.play("1", true);
        part.setPosition(480, 320);
        canvas.draw(part);
    }
    const auto ground = canvas.sprite();
    ground->setPosition(480, 320);
    scene.add(ground);
}

void addCrowd(Scene& scene)
{
    auto& crowd = scene.make<Skeleton>("crowd.json", "crowd.atlas", size);
    crowd.setPosition(480, 320);
    crowd.play("jump", true);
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
