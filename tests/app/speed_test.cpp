// What screens and long lists cost the processor when a club has grown: a screen may take 100 ms to open, its
// requests and what the software renderer does apart, and lists scroll at 30 frames a second, the renderer's
// work on this one thread included. The limits here are wider, since machines are slower than that when they
// do many things at once.
//
// For the figures: SPEED=1 build/tests/screens_tests --gtest_filter=Speed*
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include <GLES2/gl2.h>

#include "app/support.h"
#include "engine/scroll_view.h"
#include "foundation/data/global_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/mode_entries.h"
#include "server/guilds.h"
#include "tutorial/guide_manager.h"

namespace {

#ifdef __SANITIZE_ADDRESS__
constexpr double patience = 10; // checking every access takes its time
#else
constexpr double patience = 1;
#endif
constexpr double slowToOpen = 300 * patience, slowToScroll = 100 * patience; // ms, the latter for a frame
constexpr int many = 300;

// Of this thread, in ms; the clocks of the game stand still in tests.
double processor()
{
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
}

void print(const std::string& what, double cost)
{
    if (std::getenv("SPEED"))
        std::printf("%-40s %6.1f ms\n", what.c_str(), cost);
}

void repeat(const Value& list, std::string_view id, double first)
{
    for (int i = 0; i < many; ++i) {
        const Value another = list.at(1).copy();
        another.set(id, first + i);
        list.push(another);
    }
}

class SpeedTest : public TownTest {
protected:
    SpeedTest()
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
        goToTown();
        costOf([] {}); // the user comes from the town, whose pictures are there
    }

    void TearDown() override
    {
        SceneManager::hooks().send = {};
        TownTest::TearDown();
    }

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
        user.info().set("guild_id", 100200300001);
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

    double requests = 0; // ms that they have taken
};

TEST_F(SpeedTest, ScreensOpenAtOnce)
{
    const auto check = [this](const std::string& name, const std::function<void()>& open) {
        const double cost = costOf(open);
        print(name, cost);
        EXPECT_LT(cost, slowToOpen) << name;
        goToTown();
    };
    for (const scene_mode mode : SceneManager::registeredScenes())
        if (mode != scene_mode::battle && mode != scene_mode::login)
            check("scene " + std::to_string(int(mode)),
                [mode] { SceneManager::tranforScene(mode, {}, {}, true); });
    for (const std::string& name : SceneManager::registeredLayers())
        check(name, [&name] { SceneManager::addLayerClass(name); });
    errors.clear(); // of those that can't do without an argument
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

TEST_F(SpeedTest, LongListsScrollSmoothly)
{
    const Value guild = 100200300001;
    const struct {
        const char* name;
        std::function<void()> open;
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
            [&] {
                Actions::GuildLogReq(guild);
                SceneManager::addLayerClass("guildLogLayer");
            }},
        {"a guild's board",
            [&] {
                Actions::GetLeaveMessageListReq(guild);
                SceneManager::addLayerClass("guild_message_layer", guild);
            }},
    };
    constexpr int steps = 25;
    for (const auto& [name, open] : lists) {
        open();
        pass(4); // cells come one after the other
        ScrollView* const list = longestList(*stage::runningScene());
        ASSERT_TRUE(list) << name;
        EXPECT_GT(list->innerSize().height, 5000) << name;
        costOf([] {});
        double cost = 0;
        for (int step = 0; step < steps; ++step)
            cost += costOf([&] { list->jumpTo({.x = {}, .y = step * 0.5}); }, Renderer::included) / steps;
        print(name, cost);
        EXPECT_LT(cost, slowToScroll) << name;
        goToTown();
    }
}

}
