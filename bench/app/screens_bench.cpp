// What screens and long lists cost the processor when a club has grown: a screen may take 100 ms to open, its
// requests and what the software renderer does apart, and lists scroll at 30 frames a second, the renderer's
// work on this one thread included.
//
//     build/bench/app_bench --benchmark_filter=scroll
#include <cstdlib>
#include <ctime>

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include "app/support.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/mode_entries.h"
#include "server/guilds.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int many = 300;
constexpr double ownGuild = 100200300001;

// Of this thread, in seconds; the clocks of the game stand still here.
double processor()
{
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return double(used.tv_sec) + double(used.tv_nsec) / 1e9;
}

void repeat(const Value& list, std::string_view id, double first)
{
    for (int i = 0; i < many; ++i) {
        const Value another = list.at(1).copy();
        another.set(id, first + i);
        list.push(another);
    }
}

// The one with most to scroll.
ScrollView* longestList(const Node& node)
{
    const auto length = [](const ScrollView* list) { return list ? list->innerSize().height : 0; };
    ScrollView* longest = nullptr;
    for (const auto& child : node.children())
        for (ScrollView* const list : {dynamic_cast<ScrollView*>(child.get()), longestList(*child)})
            if (length(list) > length(longest))
                longest = list;
    return longest;
}

// The game as the tests begin it, with a club that owns all there is.
class GrownClub : public TownTest {
public:
    GrownClub()
    {
        GuideManager::guideFinish();
        grow();
        SceneManager::hooks().send
            = [this, send = SceneManager::hooks().send](std::string_view message, const Value& fields) {
                  const double start = processor();
                  const bool answered = send(message, fields);
                  requests += processor() - start;
                  return answered;
              };
        // The user comes from the town, whose pictures are there. Those that are loaded while nothing is
        // drawn would have to be decoded by the first screen that shows them.
        stage::drawFrames(true);
        files::forget();
        SceneManager::tranforScene(scene_mode::main, {}, {}, true);
        pass(0.3);
        goToTown();
        costOf([] {});
    }

    ~GrownClub() override
    {
        SceneManager::hooks().send = {};
        errors.clear(); // of screens that can't do without an argument
        TearDown();
    }

    void measureOpening(benchmark::State& state, const std::function<void()>& open)
    {
        for (auto _ : state) {
            state.SetIterationTime(costOf(open));
            goToTown();
        }
    }

    void measureScrolling(benchmark::State& state, const std::function<void()>& open)
    {
        open();
        pass(4); // cells come one after the other
        if (ScrollView* const list = longestList(*stage::runningScene())) {
            costOf([] {});
            double percent = 0;
            for (auto _ : state) {
                state.SetIterationTime(
                    costOf([&] { list->jumpTo({.x = {}, .y = percent}); }, Renderer::included));
                percent = percent < 12 ? percent + 0.5 : 0;
            }
        } else
            state.SkipWithError("no list");
        goToTown();
    }

private:
    void TestBody() override { }

    void grow()
    {
        const auto world = server.world();
        const server::User user = world->user("1");
        for (const auto& [id, row] : global_data::player_data.fields())
            if (!user.owns(Value(id).integer()))
                user.sign(Value(id).integer());
        user["equip"].set("max_equip_count", 2 * many);
        user.give(350001, many);
        repeat(user.list("mail", "mail_list"), "mail_id", 1000);
        repeat((*world)["association"]["asso_brief"], "association_id", 100200400000);
        user.info().set("guild_id", ownGuild);
        const server::Guild guild = server::ownGuild(user);
        guild.promote(guild.member(user.info()["user_id"].number()), server::position::president);
        for (int i = 0; i < many; ++i)
            guild.note("JOIN", 1000200014);
        repeat(guild.list("messages"), "leave_message_time", 1400000000);
    }

    static void goToTown()
    {
        stage::drawFrames(false);
        SceneManager::tranforScene(scene_mode::main, {}, {}, true);
        pass(0.3);
    }

    // Until the next picture is there, without requests.
    enum class Renderer { apart, included };
    double costOf(const std::function<void()>& open, Renderer renderer = Renderer::apart)
    {
        stage::drawFrames(true);
        requests = 0;
        const double start = processor();
        open();
        stage::frame();
        if (renderer == Renderer::included)
            glFinish();
        const double cost = processor() - start - requests;
        glFinish(); // what the renderer still has to do is not the next screen's
        return cost;
    }

    double requests = 0; // seconds that they have taken
};

using Measure = void (GrownClub::*)(benchmark::State& state, const std::function<void()>& open);

void add(GrownClub& club, const std::string& name, Measure measure, int times, std::function<void()> open)
{
    benchmark::RegisterBenchmark(
        name.c_str(), [&club, measure, open = std::move(open)](auto& state) { (club.*measure)(state, open); })
        ->UseManualTime()
        ->Unit(benchmark::kMillisecond)
        ->Iterations(times);
}

void addScreens(GrownClub& club)
{
    for (const scene_mode mode : SceneManager::registeredScenes())
        if (mode != scene_mode::battle && mode != scene_mode::login)
            add(club, "open/scene " + std::to_string(int(mode)), &GrownClub::measureOpening, 1,
                [mode] { SceneManager::tranforScene(mode, {}, {}, true); });
    for (const std::string& name : SceneManager::registeredLayers())
        add(club, "open/" + name, &GrownClub::measureOpening, 1,
            [name] { SceneManager::addLayerClass(name); });
}

void addLists(GrownClub& club)
{
    const struct {
        const char* name;
        void (*open)();
    } lists[]{
        {"players", [] { SceneManager::tranforScene(scene_mode::player_cover); }},
        {"equipment", sceneMainMenu::openEquip},
        {"mail",
            [] {
                Actions::MailListReq();
                SceneManager::addLayerClass("mail_layer", SceneManager::getKeepData("MailListRes"));
            }},
        {"guilds",
            [] {
                Actions::GuildInfoReq();
                SceneManager::tranforScene(scene_mode::noGuild);
            }},
        {"a guild's log",
            [] {
                Actions::GuildLogReq(ownGuild);
                SceneManager::addLayerClass("guildLogLayer");
            }},
        {"a guild's board",
            [] {
                Actions::GetLeaveMessageListReq(ownGuild);
                SceneManager::addLayerClass("guild_message_layer", ownGuild);
            }},
    };
    for (const auto& [name, open] : lists)
        add(club, std::string("scroll/") + name, &GrownClub::measureScrolling, 25, open);
}

}

int main(int count, char** words)
{
    setenv("LP_NUM_THREADS", "0", 0); // else the software renderer works on threads that nobody measures
    benchmark::Initialize(&count, words);
    GrownClub club;
    addScreens(club);
    addLists(club);
    benchmark::RunSpecifiedBenchmarks();
}
