// What a request to a game server on the same machine costs: at most 0.3 ms from the call until the reply has
// been dispatched. And what the wait costs while nothing arrives: the counter "processor" is its share of the
// time, which should be next to nothing.
#include <benchmark/benchmark.h>

#include <ctime>

#include "core/files.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "server/game_server.h"

namespace {

bool ask()
{
    return SceneManager::sendMessage("server_time.ServerTimeReq");
}

struct Game {
    Game()
    {
        files::start(BUILD_DIR "/kit", "/tmp/request_bench");
        stage::open({.headless = true});
        stage::replace(std::make_shared<Scene>());
        global_data::game_servers
            = Value::list({Value::list({{{"ip", "127.0.0.1"}, {"port", server.port()}}})});
        cNetwork::install();
        cNetwork::hooks().LoginManager.account = [] {
            return cNetwork::Account{"1", "local", "plon", "manager@club.example"};
        };
        cNetwork::hooks().LoginLoading.create = [] { return std::make_shared<Node>(); };
        cNetwork::login();
        ask(); // the first request loads what turns while one waits
    }
    ~Game()
    {
        cNetwork::closeConnection();
        SceneManager::reset();
        stage::close();
    }

    GameServer server{{PROJECT_DIR "/server", BUILD_DIR "/kit"}};
};

double processorOfThisThread()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

void requestAndReply(benchmark::State& state)
{
    const Game game;
    for (auto _ : state) {
        if (!ask())
            return state.SkipWithError("no reply");
    }
}
BENCHMARK(requestAndReply)->UseRealTime()->Unit(benchmark::kMicrosecond);

void waitForALateReply(benchmark::State& state)
{
    constexpr double delay = 1; // seconds
    // Without the pictures that are drawn meanwhile: they cost what the scene costs.
    Game game;
    cNetwork::hooks().LoginLoading.isLoginLoading = [] { return true; };
    double used = 0;
    for (auto _ : state) {
        game.server.next({.delay = delay});
        const double start = processorOfThisThread();
        if (!ask())
            return state.SkipWithError("no reply");
        used += processorOfThisThread() - start;
    }
    state.counters["processor"] = used / delay / double(state.iterations());
}
BENCHMARK(waitForALateReply)->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(2);

}
