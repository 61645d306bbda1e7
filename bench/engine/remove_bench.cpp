// What leaving the stage costs, by the number of nodes that go: it must not grow faster than that number.
#include <memory>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/stage/stage.h"

namespace {

// The usual crowd on a busy screen: each node has a timer and moves.
void fill(Node& parent, std::int64_t count)
{
    for (std::int64_t i = 0; i < count; ++i) {
        Node& child = parent.make<Node>();
        child.every(10, [] {});
        child.run(act::moveTo(100, {0, 0}));
    }
}

// Times one way of emptying a node on stage, the freeing at the frame's end included.
template <class Empty> void removing(benchmark::State& state, const Empty& empty)
{
    stage::open({.headless = true});
    const auto scene = std::make_shared<Scene>();
    stage::replace(scene);
    stage::frame();
    for (auto _ : state) {
        state.PauseTiming();
        fill(*scene, state.range(0));
        stage::frame();
        state.ResumeTiming();
        empty(*scene);
        stage::frame();
    }
    stage::close();
    state.SetComplexityN(state.range(0));
}

void removeAll(benchmark::State& state)
{
    removing(state, [](Node& parent) { parent.removeChildren(); });
}

void removeOneByOne(benchmark::State& state)
{
    removing(state, [](Node& parent) {
        const std::vector<std::shared_ptr<Node>> children = parent.children();
        for (const auto& child : children)
            child->removeSelf();
    });
}

}

BENCHMARK(removeAll)->RangeMultiplier(10)->Range(1000, 100000)->Unit(benchmark::kMillisecond);
BENCHMARK(removeOneByOne)->RangeMultiplier(10)->Range(1000, 100000)->Unit(benchmark::kMillisecond);
