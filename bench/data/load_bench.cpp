// Loading all design tables, beside what inflating and parsing the same bytes costs at least: loadAll may
// take three times as long as onlyInflateAndParse. Build the target `assets` first.
#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <string>
#include <vector>

#include "core/codecs.h"
#include "core/datafile.h"
#include "core/files.h"
#include "foundation/data/global_data.h"

namespace {

void startPackage()
{
    files::start(BUILD_DIR "/kit", BUILD_DIR "/bench_user");
}

void loadAll(benchmark::State& state)
{
    startPackage();
    for (auto _ : state) {
        global_data::load();
        state.PauseTiming(); // a game that starts has no older tables to free
        global_data::state = {};
        state.ResumeTiming();
    }
}
BENCHMARK(loadAll)->Unit(benchmark::kMillisecond);

void onlyInflateAndParse(benchmark::State& state)
{
    startPackage();
    std::vector<std::string> stored;
    for (const global_data::TableFile& table : global_data::tableFiles)
        stored.push_back(files::read(table.file).value_or(""));
    stored.push_back(files::read("player_data.txt").value_or(""));
    simdjson::dom::parser parser;
    std::size_t bytes = 0;
    for (auto _ : state)
        for (const std::string& table : stored)
            if (const auto stream = datafile::stream(table)) {
                const std::string text = codecs::inflate(*stream).value_or("");
                bytes += text.size();
                benchmark::DoNotOptimize(parser.parse(text).error());
            }
    state.SetBytesProcessed(static_cast<std::int64_t>(bytes));
}
BENCHMARK(onlyInflateAndParse)->Unit(benchmark::kMillisecond);

}
