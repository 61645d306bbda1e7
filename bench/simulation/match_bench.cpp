// A whole match with ten skilled players a side: input text in, report text out.
#include <benchmark/benchmark.h>

#include "match/simulation/report_text.h"
#include "match/simulation/support_match.h"

namespace {

// To count its instructions:
// valgrind --tool=callgrind --toggle-collect='*wholeMatch*' simulation_bench --benchmark_filter=oneMatch
[[gnu::noinline]] std::string wholeMatch(
    const std::shared_ptr<const simulation::Tables>& tables, const std::string& input, double seed)
{
    simulation::Simulation match(tables, input, seed);
    while (match.step(false)) { }
    return simulation::writeReport(match.report());
}

void playMatch(benchmark::State& state)
{
    const auto tables = bound(fixtureTables());
    const std::string input = fixtureInput();
    double seed = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(wholeMatch(tables, input, ++seed));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(playMatch);
BENCHMARK(playMatch)->Name("oneMatch")->Iterations(1);

}
