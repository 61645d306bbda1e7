// Logging in: login server, game server, and where the user goes from there.
#include <fstream>

#include "core/files.h"
#include "core/json.h"
#include "core/tcp.h"
#include "protocol/support.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Runs cNetwork::login() against one test server that plays both parts. The login server's reply
// gives address, port and token of a game server; the client connects there, shows the token, and
// the result of the second reply picks the first screen. Tests bend single steps of this path with
// setReply, next and the hooks, then look at isConnected(), shown and alerts(). As each login
// sends two requests, the first server.next() belongs to the login server and the second to the
// game server.
struct LoginTest : ServerTest {
    // Covers the ways to explain a refusal: 5 is shown with its TEXT, 6 with its DESC, and a code
    // that isn't listed, such as 7, with a general sentence.
    LoginTest()
    {
        global_data::state.fields[global_data::DATA::result] = *json::parse(
            R"({"5": {"TEXT": "账号不存在", "DESC": "-"}, "6": {"TEXT": "", "DESC": "no account"}})")
                                                                    .value;
    }
    static Value entry(std::string_view id, int port) // as in the server list
    {
        return {{"serverid", id}, {"ip", "127.0.0.1"}, {"port", port}};
    }
};

}

TEST_F(LoginTest, ShowsTheAccountToOneServerAndTheTokenToTheOther)
{
    // Only letters and digits of the file are sent on: a-b_1, a line break and 2 become ab12.
    ASSERT_TRUE(files::write("tmp/media_info.txt", "a-b_1\n2"));
    // Left over from an earlier session, as it were. The login has to reset it.
    cUserData::user().mail_flag = true;

    cNetwork::login();
    const std::vector<GameServer::Request> received = server.requests();
    // An ASSERT, because the elements are accessed below.
    ASSERT_EQ(received.size(), 2u);
    EXPECT_EQ(received[0].name, "login.LoginReq");
    EXPECT_EQ(json::write(received[0].fields),
        R"({"uid":"7","token":"account-token","channel":"plon","down_channel":"plon","version":20,)"
        R"("media_channel":"ab12","user_name":"小王"})");
    EXPECT_EQ(received[1].name, "login.LoginGameReq");
    // The token of the first reply is what the second request shows.
    EXPECT_EQ(received[1].fields["game_token"].text(), cUserData::user().user_token);
    EXPECT_THAT(shown, ElementsAre("loader"));
    EXPECT_TRUE(cNetwork::isConnected());
    EXPECT_FALSE(cUserData::user().mail_flag);

    // On other channels the account's name stays here, as does a media channel that no file tells.
    ASSERT_TRUE(files::remove("tmp/media_info.txt"));
    cNetwork::hooks().LoginManager.account = [] { return cNetwork::Account{"8", "t", "velmor", "小王"}; };
    cNetwork::login();
    EXPECT_EQ(json::write(server.requests().at(0).fields),
        R"({"uid":"8","token":"t","channel":"velmor","down_channel":"plon","version":20})");
}

TEST_F(LoginTest, TheGameServerSaysWhereTheUserGoes)
{
    bool beginner = false;
    // Holds beginner by reference, so the hook follows the value that each case sets below.
    cNetwork::hooks().GuideManager.isSection = [&](int section) { return beginner && section == 0; };
    cNetwork::hooks().GuideManager.openDemoMatch = [this] { shown.emplace_back("demo match"); };
    // Being a beginner only matters for kCreatePlayer, which leads to the demo match instead of
    // 15. The first two cases are beginners too and still go where the result says.
    const struct {
        const char* result;
        bool beginner;
        const char* shown;
    } cases[]{
        {"kEnterGame", true, "loader"},
        {"kCreateTeam", true, "18"},
        {"kCreatePlayer", false, "15"},
        {"kCreatePlayer", true, "demo match"},
    };
    for (const auto& [result, begins, where] : cases) {
        beginner = begins;
        server.setReply("login.LoginGameRes", {{"result", result}});
        logIn();
        cNetwork::closeConnection();
        // Drops the screens of the preparing login, so that only those of the next one are
        // compared.
        shown.clear();
        cNetwork::login();
        EXPECT_THAT(shown, ElementsAre(where)) << result;
    }
}

TEST_F(LoginTest, RefusalsAreExplained)
{
    const struct {
        int result;
        bool token;
        const char* alert;
    } cases[]{
        {5, false, "账号不存在\n5"},
        {6, true, "no account\n6"}, // goes on all the same
        {7, false, "illegal request \n7"},
        {10, false, "客户端不是最新版本，\n请更新客户端版本"},
    };
    for (const auto& [result, token, alert] : cases) {
        Value reply{{"result", result}};
        // With address and token in the reply the login goes on after the alert, so the client
        // ends up connected in spite of the result. Without them it stops there.
        if (token)
            reply = {{"result", result}, {"game_ip", "127.0.0.1"}, {"game_port", "$port"},
                {"game_token", "$token"}};
        server.setReply("login.LoginRes", reply);
        cNetwork::login();
        EXPECT_EQ(cNetwork::isConnected(), token) << result;
        EXPECT_THAT(alerts(), ElementsAre(alert));
        cNetwork::closeConnection();
    }
}

TEST_F(LoginTest, TooOldAClientChecksItsAssetsAnewAndEnds)
{
    ASSERT_TRUE(files::write("downloads/asset_check_1_0_0", "{}"));
    cNetwork::hooks().assetsDownLoad.manifestFile = [] { return "downloads/asset_check_1_0_0"; };
    server.setReply("login.LoginRes", {{"result", 10}});
    cNetwork::login();
    // The manifest is removed before the user has answered. The program only closes once he has.
    EXPECT_FALSE(std::filesystem::exists(folder + "/downloads/asset_check_1_0_0"));
    EXPECT_FALSE(stage::closing());
    answerAlert();
    EXPECT_TRUE(stage::closing());
}

TEST_F(LoginTest, ServersThatCannotBeUsedAreNamed)
{
    tcp::failNext();
    cNetwork::login();
    EXPECT_THAT(alerts(), ElementsAre("无法连接登录服务器 !\n"));

    // This reply stays in force, but the two cases after it fail at the login server already and
    // never get as far as the port.
    server.setReply("login.LoginRes",
        {{"game_ip", "127.0.0.1"}, {"game_port", 1}, {"game_token", "$token"}}); // nobody listens there
    cNetwork::login();
    EXPECT_THAT(alerts(), ElementsAre("无法连接游戏服务器 !\n"));

    // Meets the request to the login server. A connection that breaks and one that stays silent
    // are told apart in the alert.
    server.next({.cut = true});
    cNetwork::login();
    EXPECT_THAT(alerts(), ElementsAre(" 连接已关闭"));

    server.next({.silent = true});
    {
        const FastWaits fast;
        cNetwork::login();
    }
    EXPECT_THAT(alerts(), ElementsAre(" 连接超时!"));
    EXPECT_FALSE(cNetwork::isConnected());
}

TEST_F(LoginTest, PushesAroundTheReplyAreKeptForTheGame)
{
    // The number marks each push, so that the check can tell which were dispatched and in what
    // order.
    const auto push = [this](int kind) {
        return server.frame(
            "notify.SyncCardInfoRes", {{"card_info_vec", Value::list({{{"draw_card_type", kind}}})}});
    };
    // Lets the login server answer normally, so that the next mishap meets the game server's
    // reply.
    server.next({});
    // Of the third push only 9 bytes are sent. It must wait for its rest without hindering the two
    // whole ones.
    server.next({.before = push(1), .after = push(2) + push(3).substr(0, 9)});
    cNetwork::login();
    ASSERT_TRUE(cNetwork::isConnected());
    EXPECT_THAT(shown, ElementsAre("loader"));
    EXPECT_THAT(heard, IsEmpty());
    // One frame more than there are whole pushes, which shows that the fragment isn't dispatched.
    frames(3);
    EXPECT_THAT(heard,
        ElementsAre(
            R"(SyncCardInfoRes [{"draw_card_type":1}])", R"(SyncCardInfoRes [{"draw_card_type":2}])"));
}

TEST_F(LoginTest, OnlyWhoWasAskedMayAnswerALogin)
{
    logIn();
    const std::string token = cUserData::user().user_token;
    // A reply that nobody has asked for. If it were obeyed, the address and token of the running
    // game would be replaced.
    server.push("login.LoginRes", {{"game_ip", "10.0.0.1"}, {"game_port", 1}, {"game_token", "x"}});
    stage::frame();
    EXPECT_EQ(cUserData::user().user_token, token);
    EXPECT_EQ(cUserData::user().game_server_ip, "127.0.0.1");
}

TEST_F(LoginTest, OutcomesOnlyRefuseALoginThatTheyName)
{
    // Only the last case, with the login's own name and a code other than 0, refuses it. An
    // outcome with code 0 isn't the reply, so the client goes on waiting for that.
    const struct {
        const char* request;
        int code;
        bool connected;
    } cases[]{
        {"user.ChangeHeadReq", 0, true},
        {"user.ChangeHeadReq", 5, true},
        {"login.LoginGameReq", 0, true}, // the reply itself is yet to come
        {"login.LoginGameReq", 5, false},
    };
    for (const auto& [request, code, connected] : cases) {
        cNetwork::closeConnection();
        shown.clear();
        server.next({});
        server.next({.before
            = server.frame("result.ResultInfoPush", {{"message_req_name", request}, {"result_id", code}})});
        cNetwork::login();
        EXPECT_EQ(cNetwork::isConnected(), connected) << request << code;
        EXPECT_EQ(shown.size(), connected ? 1u : 0u) << request << code;
    }
    // One alert for all four cases: the refusal of the other request raises none during a login.
    // The text comes without the number that the login server's refusals have.
    EXPECT_THAT(alerts(), ElementsAre("账号不存在"));
}

TEST_F(LoginTest, TokensStayOutOfTheLog)
{
    bridge::settings().debugVersion = true;
    cNetwork::login();
    // Proves that the messages are logged at all; otherwise the two checks below would pass on an
    // empty log.
    EXPECT_THAT(log, Contains(HasSubstr("game_ip")));
    EXPECT_THAT(log, Not(Contains(HasSubstr(cUserData::user().user_token))));
    EXPECT_THAT(log, Not(Contains(HasSubstr("account-token"))));
}

TEST_F(LoginTest, AnAccountInUseElsewhereLeaves)
{
    logIn();
    server.push("login.OfflineNotify", {{"result_id", 1}});
    stage::frame();
    EXPECT_THAT(shown, IsEmpty());
    // The connection stays until the user has answered the alert, and only then does the screen
    // change.
    EXPECT_TRUE(cNetwork::isConnected());
    answerAlert();
    EXPECT_THAT(shown, ElementsAre("14"));
}

TEST_F(LoginTest, TheChosenServerIsFoundInAChangedList)
{
    const int here = server.port();
    // The saved id goes before the saved place: the server with id 2 is found in the second area
    // though the place says {1, 1}. Places count from 1, so {1, 2} is the second entry of the
    // first area. The default is the entry that has isDefault, even with the value 0. Entries with
    // port 1 can't be connected to, so a connection proves the right choice.
    const struct {
        const char* what;
        Value areas;
        std::array<int, 2> place;
        const char* id;
    } cases[]{
        {"moved", Value::list({Value::list({entry("1", 1)}), Value::list({entry("2", here)})}), {1, 1}, "2"},
        {"gone, and the list shorter", Value::list({Value::list({entry("1", here)})}), {3, 9}, "9"},
        {"by its place alone", Value::list({Value::list({entry("1", 1), entry("2", here)})}), {1, 2}, ""},
        {"the default one",
            *json::parse(
                R"([[{"serverid":"1","port":1},{"serverid":"2","isDefault":0,"ip":"127.0.0.1","port":)"
                + std::to_string(here) + "}]]")
                 .value,
            {0, -1}, "9"},
    };
    for (const auto& [what, areas, place, id] : cases) {
        global_data::game_servers = areas;
        cGameSave::settings().cur_server = place;
        cGameSave::settings().serverid = id;
        // Otherwise the connection of the previous case could pass for a success of this one.
        cNetwork::closeConnection();
        cNetwork::login();
        EXPECT_TRUE(cNetwork::isConnected()) << what;
    }
}
