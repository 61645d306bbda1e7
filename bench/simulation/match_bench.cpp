// A whole match with ten skilled players a side: input text in, report text out.
#include <benchmark/benchmark.h>

#include <memory>
#include <string>

#include "core/files.h"
#include "core/json.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"

namespace {

const std::string folder = PROJECT_DIR "/tests/match/simulation/fixtures/";

std::shared_ptr<const simulation::Tables> tables()
{
    std::array<Value, simulation::tableNames.size()> source;
    for (std::size_t i = 0; i < source.size(); ++i)
        source[i] = json::parse(
            files::readExact(folder + "tables/" + std::string(simulation::tableNames[i])).value())
                        .value.value();
    return std::make_shared<const simulation::Tables>(simulation::bindTables(source));
}

// To count its instructions:
// valgrind --tool=callgrind --toggle-collect='*wholeMatch*' simulation_bench --benchmark_filter=oneMatch
[[gnu::noinline]] std::string wholeMatch(
    const std::shared_ptr<const simulation::Tables>& bound, const std::string& input, double seed)
{
    simulation::Simulation match(bound, input, seed);
    while (match.step(false)) { }
    return simulation::writeReport(match.report());
}

void playMatch(benchmark::State& state)
{
    const auto bound = tables();
    const std::string input = files::readExact(folder + "input.json").value();
    double seed = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(wholeMatch(bound, input, ++seed));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(playMatch);
BENCHMARK(playMatch)->Name("oneMatch")->Iterations(1);

}
