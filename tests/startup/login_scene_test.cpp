// The login scene: the server that it shows, what its start button does, and the accounts of distributors.
#include "startup/account/sdk_login.h"
#include "startup/login_loading.h"
#include "startup/login_support.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// These tests open the login scene with different accounts, servers and clocks, tap its buttons,
// and check both what is shown and which requests reach the game server. ChannelTest builds on
// this fixture for the distributors' accounts: the bridge answers in place of their SDK, and its
// callbacks carry the user's id and token into LoginManager, from where the start of the game goes
// on.
struct LoginSceneTest : LoginTest {
    // Gives the names in the order of sending and empties the server's list, so a second call
    // tells only what came in between.
    std::vector<std::string> asked()
    {
        std::vector<std::string> names;
        for (const GameServer::Request& request : server.requests())
            names.push_back(request.name);
        return names;
    }

    void logIn()
    {
        // A failed ASSERT leaves only this helper, not the test that called it. When it succeeds,
        // the scene is left ready for a tap on the start button.
        ASSERT_EQ(LoginManager::login("manager@club.example", "basketball"), LoginManager::success);
        openLogin();
        tapOn("Button_Upper");
    }
};

}

TEST_F(LoginSceneTest, WhoIsLoggedInStartsWithOneTap)
{
    services::settings().set("account", server.web().clientSettings()["account"]);
    openLogin();
    EXPECT_FALSE(isShown("Button_Upper"));
    look("login");
    tapOn("Button_login");
    stage::frame();
    look("loading");
    ASSERT_TRUE(reaches("MainScene"));
    pass(0.5);
    EXPECT_FALSE(cNetwork::hooks().LoginLoading.isLoginLoading());
    openLogin();
    EXPECT_TRUE(isShown("Button_Upper")) << "he may be another one now";
}

TEST_F(LoginSceneTest, WhoHasTakenAnotherAccountGoesOnWithIt)
{
    ASSERT_EQ(LoginManager::register_("wang@club.example", "secret1"), LoginManager::success);
    // The setting offers an account too, but the one registered just before must win over it.
    services::settings().set("account", server.web().clientSettings()["account"]);
    openLogin();
    EXPECT_TRUE(isShown("Button_Upper"));
    EXPECT_EQ(LoginManager::getUserName(), "wang@club.example");
}

TEST_F(LoginSceneTest, ALoginThatHasNotReachedTheTownIsForgottenWithTheGame)
{
    // The flag sits in the network's hooks and not in a scene, so a new start has to clear it
    // itself.
    LoginLoading::create();
    EXPECT_TRUE(cNetwork::hooks().LoginLoading.isLoginLoading());
    app::start("127.0.0.1", server.port());
    EXPECT_FALSE(cNetwork::hooks().LoginLoading.isLoginLoading());
}

TEST_F(LoginSceneTest, ALoginGrowsOldBeforeTheStart)
{
    logIn();
    // The login is too old by the time the button is tapped. The scene must notice this by itself,
    // as nothing may be sent to the game server.
    clocks::advance(1800);
    tapOn("Button_login");
    EXPECT_EQ(agree(), "登录已超时，请重新登录");
    EXPECT_TRUE(isShown("Button_Upper"));
    EXPECT_THAT(asked(), IsEmpty());
}

TEST_F(LoginSceneTest, AnotherServerNeedsAnotherConnection)
{
    logIn();
    cNetwork::login();
    ASSERT_TRUE(cNetwork::isConnected());
    stage::frame(); // a few more, and the town would be there
    // The connection is checked once more after a frame, so that its loss further down can only
    // come from the change of server.
    ASSERT_TRUE(cNetwork::isConnected());
    // Copies of a Value share their contents: the push below adds to the global list that the
    // scene reads.
    const Value servers = global_data::game_servers.at(1);
    servers.push({{"name", "二区 校园球馆"}, {"serverid", "2"}, {"ip", "127.0.0.1"}, {"port", server.port()},
        {"status", 3}});
    // The place in the list and the server's id are set together, so that both lead to the entry
    // just added. Its status 3 is what the label shows as "维护".
    cGameSave::settings().cur_server = {1, 2};
    cGameSave::settings().serverid = "2";
    stage::frame();
    EXPECT_FALSE(cNetwork::isConnected());
    EXPECT_EQ(text("Label_area_name"), "二区 校园球馆");
    EXPECT_EQ(text("Label_area_0"), "维护");
}

TEST_F(LoginSceneTest, AMissingServerListIsFetchedAgain)
{
    logIn();
    // One entry with this name stands for a list that couldn't be fetched. The start button then
    // offers to fetch it again instead of logging in.
    global_data::game_servers = Value::list({Value::list({{{"name", "无服务器列表"}}})});
    tapOn("Button_login");
    EXPECT_THAT(agree(), HasSubstr("是否刷新服务器列表?"));
    stage::frame();
    EXPECT_EQ(text("Label_area_name"), "五区 冠军之夜");
    look("login-server");
    tapOn("Label_change_area");
    look("servers");
    EXPECT_TRUE(isShown("Last_Server"));
}

// --- distributors

namespace {

struct ChannelTest : LoginSceneTest {
    static constexpr const char* sdk = "com/maker/pay/Parvel";

    ChannelTest() { bridge::settings().loginChannel = "uc"; }

    // What the SDK was asked for, without the questions.
    static std::vector<std::string> calls(std::string_view className)
    {
        std::vector<std::string> methods;
        for (const bridge::Call& call : bridge::calls())
            if (call.className == className && !call.method.starts_with("isLogin")
                && !call.method.starts_with("get"))
                methods.push_back(call.method);
        bridge::record(true);
        return methods;
    }
};

}

TEST_F(ChannelTest, OnAndroidEveryOtherStartAsksTheDistributorAgain)
{
    using SdkLogin::Platform;
    // This stands for the SDK's own state. The answers below read and change it, so what one start
    // does is seen by the next.
    bool isLogin = false;
    bridge::answer(sdk, "isLogin", [&](const Value&, const bridge::Callback&) {
        return bridge::Answer{true, isLogin};
    });
    bridge::answer(sdk, "setLogin", [&](const Value& on, const bridge::Callback&) {
        isLogin = on.at(1).truth();
        return bridge::Answer{true, {}};
    });
    bridge::answer(sdk, "login", [&](const Value&, const bridge::Callback& callback) {
        isLogin = true;
        // On Android the account comes as one string with commas, here the id 7 and the token, and
        // it comes before login() has returned.
        callback("7,token,uc");
        return bridge::Answer{true, {}};
    });
    // Since the game refuses the login, nobody gets into the town and the start can be repeated.
    server.setReply("login.LoginRes", {{"result", 7}}); // the game refuses him
    bridge::record(true);
    const auto start = [&] {
        SdkLogin::start(Platform::android);
        stage::frame();
        return calls(sdk);
    };
    // The four starts in turn: the first asks the SDK and keeps the token; the second finds the
    // user logged in and goes to the game; the third goes there too, but also logs the SDK out
    // through setLogin; so the fourth must ask the SDK again.
    EXPECT_THAT(start(), ElementsAre("login"));
    EXPECT_EQ(LoginManager::getToken(), "token");
    EXPECT_THAT(asked(), IsEmpty()) << "he starts the game himself";
    EXPECT_THAT(start(), IsEmpty());
    EXPECT_THAT(asked(), ElementsAre("login.LoginReq"));
    EXPECT_THAT(start(), ElementsAre("setLogin"));
    EXPECT_THAT(asked(), ElementsAre("login.LoginReq"));
    EXPECT_THAT(start(), ElementsAre("login"));

    // By now the token is too old: the SDK is logged out, but the game isn't asked.
    clocks::advance(3601);
    EXPECT_THAT(start(), ElementsAre("setLogin"));
    EXPECT_THAT(asked(), IsEmpty());
}

TEST_F(ChannelTest, OtherPhonesTellWhoHasLoggedIn)
{
    using SdkLogin::Platform;
    // The handlers are kept, so that the test can play the SDK and report a login or an exit
    // whenever it likes.
    bridge::Callback loggedIn, left;
    bridge::answer(
        "SdkManager", "registerScriptHandler", [&](const Value&, const bridge::Callback& callback) {
            loggedIn = callback;
            return bridge::Answer{true, {}};
        });
    bridge::answer(
        "SdkManager", "registerExitScriptHandler", [&](const Value&, const bridge::Callback& callback) {
            left = callback;
            return bridge::Answer{true, {}};
        });
    LoginManager::login("manager@club.example", "basketball");
    openLogin();
    EXPECT_EQ(LoginManager::getUserName(), "") << "that was another channel's account";
    EXPECT_FALSE(isShown("Button_13"));
    // The handler is registered when the login scene opens. It is called next, so the test can't
    // go on without it.
    ASSERT_TRUE(loggedIn);
    // Here the account comes as a list of three parts and not as one string.
    loggedIn(Value::list({"7", "token", "uc"}));
    stage::frame();
    EXPECT_EQ(LoginManager::getUid(), "7");
    EXPECT_THAT(asked(), IsEmpty());

    bridge::answer("SdkManager", "isLogined", true);
    tapOn("Button_login");
    EXPECT_THAT(asked(), testing::Contains("login.LoginGameReq"));
    left({});
    stage::frame();
    EXPECT_FALSE(cNetwork::isConnected());

    // After relogin() the same report of a login leads on into the game, while the first one above
    // only noted the account.
    LoginManager::relogin();
    loggedIn(Value::list({"7", "token", "uc"}));
    stage::frame();
    EXPECT_THAT(asked(), testing::Contains("login.LoginGameReq")) << "this time he goes on into the game";
}

TEST_F(ChannelTest, TheVerificationServerHearsWhoHasCome)
{
    bridge::answer(sdk, "getVelmorParam", [](const Value&, const bridge::Callback& callback) {
        // The first fields hold a blank, "&" and "=", signs with a meaning of their own in a web
        // address. The test itself asks only whether the page was called.
        callback("a b,k&x=1,pay,pf,pfkey,velmor");
        return bridge::Answer{true, {}};
    });
    SdkLogin::getVelmorParam();
    stage::frame();
    EXPECT_THAT(server.web().requests(), testing::Contains("/auth/saveUserInfo"));
}
