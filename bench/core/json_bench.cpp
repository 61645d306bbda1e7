// How long reading design tables and messages into values takes, beside simdjson's own parse of the
// same text. The counter "ratio" of the first line tells how many times as long; 4 is the limit.
#include <benchmark/benchmark.h>
#include <simdjson.h>

#include <ctime>

#include "core/json.h"

namespace {

constexpr std::size_t textSize = 10'000'000;

// A row as the player table has it: short numbers, names, comma-separated lists, empty cells.
Value tableRow(int id)
{
    return {{"id", id}, {"name", "勒布朗·詹" + std::to_string(id % 977)}, {"quality", id % 6 + 1},
        {"position", id % 5 + 1}, {"icon", "player_" + std::to_string(id)}, {"height", 180 + id % 40},
        {"weight", 80.5 + id % 50}, {"shoot", id * 7 % 1000}, {"three_point", id * 13 % 1000},
        {"rebound", id * 17 % 1000}, {"assist", id * 19 % 1000}, {"steal", id * 23 % 1000},
        {"skill_list", "1001,1002," + std::to_string(id)}, {"growth", Value::list({1.25, 1.5, id % 9 / 8.0})},
        {"desc", id % 3 ? "" : "全能型前锋,突破犀利,传球视野开阔,是球队的核心。"}, {"cost", id * 100}};
}

// A server message as it is kept and written: nested, with optional fields.
Value message(int id)
{
    Value mail{{"mail_id", 700000 + id}, {"title", "系统邮件"}, {"read", id % 2 == 0},
        {"time", 1400000000 + id},
        {"attach",
            Value::list(
                {Value{{"item_id", id % 500}, {"num", id % 7 + 1}}, Value{{"item_id", 30001}, {"num", 1}}})}};
    if (id % 4 == 0)
        mail.set(
            "sender", Value{{"user_id", std::to_string(id)}, {"nick_name", "小前锋"}, {"level", id % 80}});
    return mail;
}

const std::string& sample()
{
    static const std::string text = [] {
        const Value table = Value::record();
        const Value messages = Value::list();
        std::size_t size = 0;
        for (int id = 1; size < textSize; ++id) {
            table.set(id, tableRow(id));
            messages.push(message(id));
            if (id % 100 == 1)
                size += 100 * (json::write(table[id]) + json::write(messages.at(messages.size()))).size();
        }
        return json::write({{"player", table}, {"messages", messages}});
    }();
    return text;
}

// Of this thread only: other programs on the machine don't count.
double processorSeconds()
{
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) * 1e-9;
}

void readBoth(benchmark::State& state)
{
    const simdjson::padded_string padded(sample());
    simdjson::dom::parser parser;
    double theirs = 0;
    double ours = 0;
    for (auto _ : state) {
        double start = processorSeconds();
        if (parser.parse(padded).error())
            state.SkipWithError("the sample is damaged");
        theirs += processorSeconds() - start;
        start = processorSeconds();
        const json::Parsed parsed = json::parse(sample());
        const double took = processorSeconds() - start; // freeing the values is not reading
        ours += took;
        state.SetIterationTime(took);
    }
    state.counters["ratio"] = ours / theirs;
    state.counters["simdjson_ms"] = theirs * 1000 / static_cast<double>(state.iterations());
    state.SetBytesProcessed(static_cast<std::int64_t>(sample().size()) * state.iterations());
}
BENCHMARK(readBoth)->UseManualTime()->Unit(benchmark::kMillisecond);

void write(benchmark::State& state)
{
    const json::Parsed parsed = json::parse(sample());
    for (auto _ : state)
        benchmark::DoNotOptimize(json::write(*parsed.value));
}
BENCHMARK(write)->Unit(benchmark::kMillisecond);

// One cell of one row, as screens read them all day.
void lookUp(benchmark::State& state)
{
    const json::Parsed parsed = json::parse(sample());
    const Value table = (*parsed.value)["player"];
    int id = 0;
    for (auto _ : state) {
        id = id % 1000 + 1;
        benchmark::DoNotOptimize(table[id]["rebound"].number());
    }
}
BENCHMARK(lookUp);

}
