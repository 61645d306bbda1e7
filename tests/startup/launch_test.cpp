// From the first frame to the login, and the gate that keeps old apps out.
#include <utility>

#include "app/wiring.h"
#include "core/messages.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/image.h"
#include "protocol/network.h"
#include "startup/entry.h"
#include "startup/launch_loading.h"
#include "startup/support.h"
#include "startup/update/version_gate.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// These tests follow the launch from app::start() through its scenes to the login, and look at
// single steps of it: the search paths, the version gate, the check of the phone's memory and the
// address of the account server. The version gate is fed with a version from the bridge and
// another from the web server, and answers with a result and an alert.
struct LaunchTest : StartTest {
    // The connection, the hook and the substitute picture don't belong to the fixture object and
    // would outlast it. They are cleared before the base class tears down its part.
    void TearDown() override
    {
        cNetwork::closeConnection();
        sheets::setHook({});
        pictures::setSubstitute({});
        StartTest::TearDown();
    }
};

}

TEST_F(LaunchTest, TheStartLeadsFromTheUpdateToTheLogin)
{
    std::vector<std::string> scenes;
    app::start();
    EXPECT_TRUE(happens([&] {
        const std::string name = stage::runningScene()->name();
        // The condition is asked again and again while frames pass, so a name is noted only when
        // it differs from the last one. The "" at the front of the result belongs to the scene
        // that ran at the first look.
        if (scenes.empty() || scenes.back() != name) {
            scenes.push_back(name);
            look("start-" + std::to_string(scenes.size()));
        }
        return name == "LoginScene";
    }));
    EXPECT_THAT(scenes, ElementsAre("", "assetsDownLoad", "sceneLogo", "sceneLaunchLoaing", "LoginScene"));
    EXPECT_EQ(stage::runningScene()->get<Widget>("Label_area_name").text(), "五区 冠军之夜");

    ASSERT_TRUE(happens([] { return stage::runningScene()->findNode("Post_0") != nullptr; }));
    stage::frame();
    look("announcement");
    tapOn("Button_OK");
    tapOn("Button_login");
    EXPECT_TRUE(reaches("MainScene"));

    EXPECT_TRUE(sheets::load("activeskill.plist"));
    EXPECT_FALSE(sheets::load("activeskill.plist")) << "its frames are known";
    // A name without a file gets the substitute picture, so picture() can be followed here.
    Image image("no such picture.png");
    EXPECT_EQ(image.picture()->name, "GUI/image.png");
}

TEST_F(LaunchTest, WhatIsDamagedIsToldAtTheLogin)
{
    app::start();
    ASSERT_TRUE(reaches("sceneLaunchLoaing"));
    // The damage is done after the loading scene has appeared and before the login does, as it is
    // the login that tells of it.
    files::insertSearchPath(files::writableFolder() + "tmp");
    files::write("tmp/item.txt", "damaged");
    files::write("save.bin", "{");
    files::forget();
    cGameSave::reload(); // as its first reader does
    ASSERT_TRUE(reaches("LoginScene"));
    pass(0.5);
    std::vector<std::string> told;
    // Each alert lies in a child of its own, so the children are searched one by one; a single
    // search from the scene would find just one text.
    for (const auto& child : stage::runningScene()->children())
        if (const auto* const alert = child->find<Widget>("Mention_Text"))
            told.push_back(alert->text());
    EXPECT_THAT(told, ElementsAre("设置文件已损坏，\n已恢复默认设置。", "游戏文件损坏，\n请重新安装。"));
    // The expected error is taken out of the fixture's list, which is left empty.
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(HasSubstr("save.bin")));

    SceneManager::tranforScene(scene_mode::login);
    pass(0.5);
    EXPECT_FALSE(stage::runningScene()->findNode("Mention_Text")) << "once is enough";
    // An empty list of protocol files is new damage, so the login speaks up again, although the
    // same words were shown before.
    files::write("tmp/proto_list.txt", "[]");
    files::forget();
    messages::forgetAll();
    cNetwork::registerProtoFiles();
    SceneManager::tranforScene(scene_mode::login);
    EXPECT_EQ(alert(), "游戏文件损坏，\n请重新安装。") << "nobody can log in";
}

TEST_F(LaunchTest, SeasonalPicturesGoFirst)
{
    const std::string own = packageFolder::path();
    // The folders of the package come first, then the same ones without its path. In both halves
    // the seasonal folders stand before the plain one, so their pictures are found before the
    // usual ones of the same name.
    EXPECT_THAT(packageFolder::searchPaths("XMAS"),
        ElementsAre(own + "XMAS_Resources/", own + "XMAS_res_all/", own, own + "UI_Resources/",
            own + "UI_res_missing/", "XMAS_Resources/", "XMAS_res_all/", "", files::writableFolder() + "tmp/",
            "UI_Resources/", "UI_res_missing/"));
}

TEST_F(LaunchTest, OldAppsAreSentToTheStore)
{
    using game_config::Platform;
    using versionGate::Stage;
    constexpr const char *tooOld = "为能正常游戏,请尽快更新到最新版本。", *unknown = "无法获取app版本号";
    const struct {
        Platform platform;
        Stage stage;
        const char* version; // the app's
        int status;
        const char* alert; // "": it may go on
    } cases[]{
        {Platform::android, Stage::update, "2.0.10", 200, ""},
        {Platform::android, Stage::update, "2.0.0", 200, tooOld},
        {Platform::android, Stage::update, "", 200, unknown},
        {Platform::android, Stage::update, "2.0.1", 404, "网络连接错误,ID:4\n请检查网络"},
        {Platform::android, Stage::launch, "2.0.1", 404, "网络连接错误,ID:4.1\n请检查网络"},
        {Platform::iphone, Stage::update, "10.0", 200, tooOld},
        {Platform::iphone, Stage::launch, "10.0", 200, "为能正常游戏, 请尽快更新到最新版本。"},
        {Platform::iphone, Stage::launch, "3", 404, "网络连接错误,ID:4.1 \n请检查网络"},
        {Platform::ipad, Stage::launch, "", 404, unknown}, // these two needn't ask
        {Platform::other, Stage::update, "", 404, ""},
    };
    bridge::answer("cTools", "canAccessPasteboard_android", true);
    // A row with an empty alert text must pass the gate. On Android "2.0.10" passes and "2.0.0"
    // doesn't, although the server's "2.0.1" comes with blanks and a line break around it. The
    // number in the network alert tells the stage: 4 for the update, 4.1 for the launch.
    for (const auto& [platform, when, version, status, text] : cases) {
        // Both classes get the version, since the row's platform decides which of them is asked.
        bridge::answer("com/maker/korvan/KorvanMain", "getBundleVersion", version);
        bridge::answer("AppController", "getBundleVersion", version);
        server.web().next("/download", {.status = status, .body = " 2.0.1 \n"});
        const bool passed = versionGate::isPassed(when, platform);
        EXPECT_EQ(passed, *text == '\0') << text;
        if (!passed) {
            EXPECT_EQ(alert(), text);
        }
        // The alert of this row goes with its scene, so the next row can't read it by mistake.
        stage::replaceAll(std::make_shared<Scene>());
        server.web().requests();
    }
}

TEST_F(LaunchTest, TheStoreOpensAndTheGameEnds)
{
    services::settings().set("appStorePage", "https://store.example/club");
    bridge::answer("AppController", "openAppStore", true);
    // Recording has to be on before the button is tapped, because the call to the store is looked
    // up in the record afterwards.
    bridge::record(true);
    server.web().next("/download", {.body = "2.0.1"});
    bridge::answer("AppController", "getBundleVersion", "1");
    versionGate::isPassed(versionGate::Stage::update, game_config::Platform::iphone);
    alert();
    tapOn("Button_Sure");
    EXPECT_TRUE(stage::closing());
    const auto opened = std::ranges::find(bridge::calls(), "openAppStore", &bridge::Call::method);
    ASSERT_NE(opened, bridge::calls().end());
    EXPECT_EQ(opened->arguments["url"].text(), "https://store.example/club");
}

TEST_F(LaunchTest, OldPhonesGetFewerColours)
{
    // The number after the name decides: "ipad1,1" has little memory, "ipad2,1" hasn't. A model
    // that isn't known, such as "linux", counts as having enough.
    for (const auto& [model, little] :
        std::initializer_list<std::pair<const char*, bool>>{{"iphone3,1", true}, {"iphone4", false},
            {"ipad1,1", true}, {"ipad2,1", false}, {"ipod4,1", true}, {"linux", false}})
        EXPECT_EQ(cEntry::hasLittleMemory(model), little) << model;
}

TEST_F(LaunchTest, PasswordsNeedASafeAddress)
{
    // An address without a scheme gets https and loses its last slash. Plain http gives "" unless
    // the host is exactly 127.0.0.1. The last two rows only begin like it: what stands before "@"
    // is a user's name, and the other is a longer host name.
    for (const auto& [given, used] : std::initializer_list<std::pair<const char*, const char*>>{
             {"account.example:8443/", "https://account.example:8443"},
             {"https://account.example", "https://account.example"}, {"http://account.example", ""},
             {"http://127.0.0.1:7101", "http://127.0.0.1:7101"}, {"http://127.0.0.1:1@account.example", ""},
             {"http://127.0.0.1.account.example", ""}}) {
        services::settings().set("accountServer", given);
        EXPECT_EQ(services::accountServer(), used) << given;
    }
}
