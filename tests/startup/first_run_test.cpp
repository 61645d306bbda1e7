// A newcomer's way: his first match, a name, a club, and the town.
#include "startup/login_support.h"
#include "tutorial/guide_manager.h"

using testing::HasSubstr;

namespace {

// These tests take a new account from the quick login through the match, the name and the club
// into the town, by tapping what the scenes show and reading what the game server was sent. The
// constructor logs in and lets the match open, so a test begins with leaveMatch(), or with
// openNaming() where the tutorial would be in the way. The tests of LoginTest at the end use an
// account that has its town already and let pictures or answers fail on the way there.
struct FirstRunTest : LoginTest {
    FirstRunTest()
    {
        LoginManager::loginQuick();
        cNetwork::login();
        pass(1);
    }

    static void leaveMatch()
    {
        constexpr std::string_view exit = "ui-battle-options";
        while (!isShown(exit))
            pass(0.1);
        stage::runningScene()->get<Widget>(exit).tap(); // whatever lies over it
        pass(1);
    }

    static void openNaming() // without the tutorial
    {
        // The count is cleared while the match is still open, so the naming scene finds the
        // tutorial switched off when it appears.
        GuideManager::state().guideCount = 0;
        leaveMatch();
    }

    static bool isAt(scene_mode mode) { return SceneManager::state().cur_mode == mode; }

    // Reading the requests also takes them from the server, so the answer covers what was sent
    // since the last reading. It is "" when no name was sent, and the last one when there were
    // several.
    std::string sentName()
    {
        std::string name;
        for (const GameServer::Request& request : server.requests())
            if (request.name == "user.CreatePlayerReq")
                name = request.fields["user_name"].text();
        return name;
    }

    // Searches the panel's tree with a stack of its own instead of recursion. The panel must hold
    // an edit box, as the loop has no other way out.
    static EditBox& nameBox()
    {
        auto& panel = stage::runningScene()->get<Widget>("Name_Background");
        std::vector<Node*> open{&panel};
        while (true) {
            Node* const node = open.back();
            open.pop_back();
            if (auto* const box = dynamic_cast<EditBox*>(node))
                return *box;
            for (const auto& child : node->children())
                open.push_back(child.get());
        }
    }

    // The tutorial's next words are read.
    static void read()
    {
        // Stops as soon as the guide layer is gone. The limit of 12 taps, 8.4 seconds in all,
        // keeps a tutorial that doesn't end from holding up the test.
        for (int tap = 0; tap < 12 && !GuideManager::state().guideLayer.expired(); ++tap) {
            stage::tap(stage::middle());
            pass(0.7);
        }
    }
};

}

TEST_F(FirstRunTest, ANewcomerReachesTheTown)
{
    look("newcomer-match");
    leaveMatch();
    ASSERT_TRUE(isAt(scene_mode::pick_name));
    look("name-story");
    pass(6);
    look("name-tutorial");
    read();
    look("name");
    EXPECT_TRUE(isShown("Name_Background"));
    // The box is filled in advance, which is why the next tap can confirm a name that nobody has
    // typed.
    EXPECT_NE(nameBox().text(), "");
    tapOn("Button_Sure");
    pass(0.5);
    ASSERT_TRUE(isAt(scene_mode::choose_team));
    look("clubs-tutorial");
    read();
    pass(0.5);
    look("clubs-entrance-1");
    pass(0.7);
    look("clubs-entrance-2");
    pass(1);
    look("clubs");
    tapOn("Button_JRVLOGO_3");
    look("club-3");
    tapOn("Reselect");
    tapOn("Button_JRVLOGO_16");
    look("club-16");
    EXPECT_EQ(text("Team_Name"), "深海章鱼");
    // Throws away what was sent before, so that the front of the next list is the request for the
    // club.
    server.requests();
    tapOn("Ok");
    const auto sent = server.requests();
    ASSERT_FALSE(sent.empty());
    EXPECT_EQ(sent.front().fields["team_id"], Value(16));
    EXPECT_EQ(sent.front().fields["zone_id"], Value(0));
    EXPECT_TRUE(reaches("MainScene"));
    pass(1);
    look("newcomer-town");
}

TEST_F(FirstRunTest, WhoWasGivingHisNameGoesOnWithIt)
{
    leaveMatch();
    ASSERT_TRUE(isAt(scene_mode::pick_name));
    cNetwork::closeConnection();
    openLogin();
    // The quick login has made up the name and password, so they are read back from LoginManager
    // to enter the same account again.
    LoginManager::login(LoginManager::getUserName(), LoginManager::getPassword());
    cNetwork::login();
    pass(1);
    EXPECT_TRUE(isAt(scene_mode::pick_name));
    EXPECT_TRUE(isShown("Name_Background"));
    read();
    tapOn("Button_Sure");
    pass(0.5);
    ASSERT_TRUE(isAt(scene_mode::choose_team));
    read();
    pass(3);
    EXPECT_TRUE(isShown("Button_JRVLOGO_3"));
}

TEST_F(FirstRunTest, NamesAreCleaned)
{
    openNaming();
    const struct {
        const char *typed, *left;
    } cases[]{
        {"   ", "   "}, {"gM王", "王"}, {"ABC客服", "abc"}, {"abcdefghij", "abcdefghi"},
        {"七个汉字正好够了", "七个汉字正好够"}, {"一二三四五abc", "一二三四五ab"},
        {"球\U000E0001王", "球王"}, // the font has no such sign
    };
    // Each of these taps either changes the text or finds blanks alone, and then no name is sent.
    // "ABC客服" shows two rules at once: the word is cut out and the letters become small. Eight
    // Chinese signs are cut to seven, ten Latin letters to nine.
    for (const auto& [typed, left] : cases) {
        tapOn(nameBox());
        nameBox().setText(typed);
        tapOn("Button_Sure"); // straight from the box
        EXPECT_EQ(nameBox().text(), left) << typed;
        EXPECT_EQ(sentName(), "") << typed;
    }
    // With its blank this name has eight signs, yet it is sent at once: the blank is dropped and
    // doesn't count towards the length.
    nameBox().setText("七 个汉字正好够");
    tapOn("Button_Sure");
    EXPECT_EQ(sentName(), "七个汉字正好够");
}

// The server has made the club, but its answer was lost on the way.
TEST_F(FirstRunTest, WhoHasHisClubAlreadyGoesOn)
{
    openNaming();
    tapOn("Button_Sure");
    pass(3);
    ASSERT_TRUE(isAt(scene_mode::choose_team));
    tapOn("Button_JRVLOGO_3");
    // The server's record gets the club behind the game's back, while the game is still choosing
    // one.
    server.world()->users().back().info().set("jrv_team_id", 3);
    tapOn("Ok");
    EXPECT_EQ(alert(), "该账号已有球队");
    tapOn("Button_Sure");
    EXPECT_TRUE(reaches("MainScene"));
    pass(1); // until the town has faded in
}

TEST_F(FirstRunTest, ATakenNameCanBeChanged)
{
    openNaming();
    // User 1 exists on the server already, so his name is taken.
    nameBox().setText(server.user("1")->info()["user_name"].text());
    tapOn("Button_Sure");
    EXPECT_NE(alert(), "no alert");
    EXPECT_TRUE(isAt(scene_mode::pick_name));
}

// --- the way into the town

TEST_F(LoginTest, MissingPicturesHoldNobodyUp)
{
    files::insertSearchPath(files::writableFolder() + "tmp/");
    files::write("tmp/all_item_icon.png", "no picture");
    files::forget();
    LoginManager::login("manager@club.example", "basketball");
    cNetwork::login();
    EXPECT_TRUE(reaches("MainScene"));
}

TEST_F(LoginTest, WithoutHisProgressTheTutorialLeavesTheUserAlone)
{
    LoginManager::login("manager@club.example", "basketball");
    cNetwork::login();
    // The first request after the login is the one for the tutorial's progress, so that is the one
    // that fails.
    server.next({.fail = 1});
    EXPECT_TRUE(reaches("MainScene"));
    EXPECT_FALSE(GuideManager::isGuide());
}

TEST_F(LoginTest, WithoutTheUsersRecordTheWayLeadsBack)
{
    LoginManager::login("manager@club.example", "basketball");
    cNetwork::login();
    server.requests();
    server.next({.fail = 1}); // the tutorial's progress, which the town can do without
    server.next({.fail = 1});
    // Holding the old scene keeps it alive, so the comparison below can't mistake a new scene for
    // it.
    const std::shared_ptr<Scene> before = stage::runningScene();
    EXPECT_TRUE(happens([&] { return stage::runningScene() != before; }));
    EXPECT_EQ(stage::runningScene()->name(), "LoginScene");
    const auto sent = server.requests();
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0].name, "guide.UserGuideInfoReq");
    EXPECT_EQ(sent[1].name, "user.UserInfoReq");
}
