// The list of game servers, which of them is chosen, and the popup to choose another.
#include "startup/choose_area.h"
#include "startup/server_list.h"
#include "startup/support.h"
#include "startup/update/table_text.h"

#include "core/json.h"

using testing::HasSubstr;

namespace {

// Checks how a downloaded list of servers becomes the player's choice, and how the popup changes
// it. refresh lays a made-up list on the loopback web server and has the game read it; chosen then
// tells area, place and serverid in one string such as "2,1 b". Areas and places count from 1, in
// the choice as in game_servers. The choice lives in cGameSave::settings(), which outlasts a
// refresh, so a case that needs a clean start has to empty it first.
struct ServerListTest : StartTest {
    ServerListTest() { global_data::state.loaded = true; }

    void refresh(const std::string& areas)
    {
        server.web().next("/download/server_configs/server_config_plon.txt",
            {.body = "local x = 1\nglobal_data.game_servers = " + areas});
        sceneLaunchLoaing::refreshServerList();
    }
    static std::string chosen()
    {
        const auto& [area, place] = cGameSave::settings().cur_server;
        return std::to_string(area) + "," + std::to_string(place) + " " + cGameSave::settings().serverid;
    }
};

}

// The last match of a saved id wins: b stands at 1,2 and at 2,1, which gives 2,1. An id that no
// area has is kept, while the place falls back to the first of the last area. Without an id, a
// true isDefault decides, or status 1, or among servers of status 2 the latest start_time, and the
// first of equals: 2014, 2015, 2015 gives the second. The last case has nothing to pick, so it
// ends at 2,1 with an empty serverid.
TEST_F(ServerListTest, TheServerIsChosenByTheRules)
{
    const struct {
        const char* saved;
        const char* areas;
        const char* chosen;
    } cases[]{
        {"b", R"({{{serverid="a"},{serverid="b"}},{{serverid="b"},{serverid="c"}}})", "2,1 b"},
        {"gone", R"({{{serverid="a"},{serverid="b"}},{{serverid="c"}}})", "2,1 gone"},
        {"", R"({{{serverid="a",isDefault=0},{serverid="b",isDefault=true},{serverid="c",isDefault=false}}})",
            "1,2 b"},
        {"", R"({{{serverid="a",status=2},{serverid="b",status=1},{serverid="c",status=3}}})", "1,2 b"},
        {"", R"({{{serverid="a"},{serverid="b",status=1}}})", "1,2 b"},
        {"", R"({{{serverid="a",status=2,start_time="2014"},{serverid="b",status=2,start_time="2015"},
                  {serverid="c",status=2,start_time="2015"}}})",
            "1,2 b"},
        {"", R"({{{serverid="a",status=2,start_time="00001230"}},{{serverid="b",status=3}}})", "2,1 "},
    };
    for (const auto& [saved, areas, result] : cases) {
        // Without this, the serverid from the case before would count as saved in this one.
        cGameSave::settings() = {};
        cGameSave::settings().serverid = saved;
        refresh(areas);
        EXPECT_EQ(chosen(), result) << areas;
    }
}

TEST_F(ServerListTest, TextsMayBeEscaped)
{
    const std::string blanks(200'000, ' '); // more than a regular expression can match
    // Percent escapes are decoded but a plus stays a plus. Square brackets make a list only
    // outside quotes, so the note keeps its "[x]".
    refresh("{{{name = \"%E4%B8%80%E5%8C%BA+\", tags = [ \n" + blanks + "], note = \"[x]\"}}}");
    const Value entry = global_data::game_servers.at(1).at(1);
    EXPECT_EQ(json::write(entry), R"({"name":"一区+","tags":[],"note":"[x]"})");
}

TEST_F(ServerListTest, WhatCannotBeUsedLeavesNoAddress)
{
    // In turn: no area, a text where a server should be, a brace that is never closed, a call
    // instead of a table, and areas without servers.
    for (const char* areas : {"{}", "{{\"a\"}}", "{{{name=\"a\"}}", "os.remove(\"x\")", "{{},{}}"}) {
        cGameSave::settings().cur_server = {3, 9};
        cGameSave::save_record();
        refresh(areas);
        EXPECT_EQ(global_data::game_servers.at(1).at(1)["name"].text(), "无服务器列表") << areas;
        EXPECT_EQ(chosen(), "1,1 ");
        // The fallback to 1,1 is made in memory only; reading the record again brings back the 3,9
        // saved above.
        cGameSave::reload();
        EXPECT_EQ(chosen(), "3,9 ") << "what is saved stays";
    }
    EXPECT_FALSE(errors.empty());
    errors.clear();
    server.web().next("/download", {.status = 404, .body = "{}"});
    sceneLaunchLoaing::refreshServerList();
    EXPECT_EQ(global_data::game_servers.at(1).at(1)["name"].text(), "无服务器列表");
}

TEST_F(ServerListTest, TheReviewBuildKnowsItsServer)
{
    bridge::settings().publisherAdmin = true;
    services::settings().set("reviewServer", "10.1.2.3");
    sceneLaunchLoaing::refreshServerList();
    EXPECT_EQ(json::write(global_data::game_servers.at(1).at(1)),
        R"({"name":"版署审核服务器","ip":"10.1.2.3","port":7100,"serverid":"pubAdmin_7100"})");
    EXPECT_EQ(packageFolder::manifestName(), "asset_check_9_9_9");
}

TEST_F(ServerListTest, AnotherServerCanBeChosen)
{
    sceneLaunchLoaing::refreshServerList();
    // Added before the popup opens, and to the last area, so it has to come out as the topmost
    // cell: the cells run backwards from the last server to 1,1.
    global_data::game_servers.at(2).push({{"name", "六区 维护中"}, {"status", 77}});
    int calls = 0;
    const auto open = [&] { return &stage::runningScene()->make<cChooseArea>([&] { ++calls; }); };
    cChooseArea* popup = open();
    stage::frame();
    look("server-choice");
    const auto& list = popup->get<Widget>("ScrollView");
    // An ASSERT, because name() and the tap below index the cells without a check.
    ASSERT_EQ(list.children().size(), 6u);
    const auto name
        = [&](int cell) { return list.children()[std::size_t(cell)]->get<Widget>("Text_03").text(); };
    EXPECT_EQ(name(0), "六区 维护中");
    EXPECT_EQ(name(5), "一区 街球公园");
    EXPECT_EQ(popup->get<Widget>("Last_Server/Text_03").text(), "五区 冠军之夜");

    tapOn(*list.children()[3]);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(chosen(), "1,3 local_3");
    EXPECT_FALSE(stage::runningScene()->findNode("Last_Server"));
    cGameSave::reload();
    EXPECT_EQ(chosen(), "1,3 local_3");
    open();
    stage::frame();
    look("server-choice-maintained");
    tapOn("Button_Close");
    // Closing is no choice: the callback isn't called again, though the popup goes away.
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(stage::runningScene()->findNode("Last_Server"));
}

TEST(TableText, IsDataAndNothingElse)
{
    // A line that begins with local is skipped, even with a call in it, and a dotted name stays
    // one key. In a table with both kinds of entries, those without a name get their number as
    // key, so the 7 becomes "1".
    EXPECT_EQ(
        json::write(table_text::read("a = {1, -2.5,\n\"x \\\"y\\\"\\\\\", true, {}, }\n"
                                     "local b = require(\"os\")\nc.d = {e = false, 7, _f1 = {g = \"\"}}")),
        R"({"a":[1,-2.5,"x \"y\"\\",true,[]],"c.d":{"e":false,"_f1":{"g":""},"1":7}})");
    for (const std::string& wrong :
        {std::string("a = b"), std::string("a = {"), std::string("a = \"x"), std::string("a = f()"),
            std::string("a"), std::string("= 1"), std::string("a = 1 .. 2"), "a = " + std::string(1000, '{')})
        EXPECT_THROW(table_text::read(wrong), std::runtime_error) << wrong.substr(0, 20);
}
