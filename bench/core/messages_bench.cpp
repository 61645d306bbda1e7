// What a long list costs when the server sends it: a user's 500 players, as their club's screens keep them.
#include <malloc.h>

#include <string>

#include <benchmark/benchmark.h>

#include "core/files.h"
#include "core/json.h"
#include "core/messages.h"

namespace {

constexpr int players = 500;

// What the play server sends of a grown club, as often as it takes.
std::string reply()
{
    for (const char* file : {"common.pb", "role.pb"})
        messages::registerFile(files::readExact(std::string(BUILD_DIR "/kit/") + file).value());
    const json::Parsed club
        = json::parse(files::readExact(PROJECT_DIR "/server/start/grown/role.json").value());
    const Value known = (*club.value)["role_info_vec"];
    for (const Value& player : known) // the server works these out
        for (const char* attribute :
            {"rebound", "dunk", "disturb", "steal", "block", "point2", "point3", "pass", "dribble"})
            player.set(attribute, 200);
    const Value list = Value::list();
    for (int player = 0; player < players; ++player)
        list.push(known.at(std::size_t(player) % known.size() + 1));
    return messages::encode("role.RoleInfoRes", {{"role_info_vec", list}}).value();
}

void decodePlayers(benchmark::State& state)
{
    const std::string bytes = reply();
    for (auto _ : state)
        benchmark::DoNotOptimize(messages::decode("role.RoleInfoRes", bytes));
    const std::size_t before = mallinfo2().uordblks;
    const auto kept = messages::decode("role.RoleInfoRes", bytes);
    state.counters["kilobytes"] = double(mallinfo2().uordblks - before) / 1000;
}
BENCHMARK(decodePlayers)->Unit(benchmark::kMicrosecond);

}
