// From the login to the town and through what it offers, against a game server on the loopback.
#include "app/support.h"
#include "engine/stage/audio.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/user/game_texts.h"
#include "match/simulation/match_report.h"

namespace {

TEST_F(TownTest, ShowsTheUserWhomTheServerKnows)
{
    ASSERT_EQ(stage::runningScene()->name(), "MainScene");
    look("town");
    EXPECT_EQ(text("Label_username"), "篮球经理");
    EXPECT_EQ(text("Label_userlevel"), "32");
}

TEST_F(TownTest, TheRosterAndTheTownLeadToEachOther)
{
    tapOn("Players");
    pass(1);
    look("roster");
    ASSERT_EQ(stage::runningScene()->name(), "PlayerCenter");
    tapOn("Button_close");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(TownTest, WhoIsNotLetInReadsWhy)
{
    SceneManager::tranforScene(scene_mode::login);
    pass(1);
    // Answers are used up in the order in which they are queued, so three ordinary ones let the
    // failure meet the fourth request.
    for (int answered = 0; answered < 3; ++answered) // to two logins, and how far the tutorial is
        server.next({});
    server.next({.fail = 1009});
    logIn();
    EXPECT_EQ(stage::runningScene()->name(), "LoginScene");
    EXPECT_NE(text("Mention_Text"), "");
}

TEST_F(TownTest, AMissingTextIsReported)
{
    // A missing text is no reason to stop: the caller gets an empty string, and the name goes to
    // the errors.
    EXPECT_EQ(Global_Config::gameText("NOT_ENOUGH_WORDS"), "");
    EXPECT_THAT(std::exchange(errors, {}), testing::ElementsAre("game_text lacks NOT_ENOUGH_WORDS"));
}

TEST_F(TownTest, DamagedLayoutsAreToldOfAndLeaveAWayOn)
{
    // This folder is searched as well, so a damaged file in it stands in for the kit's own, which
    // stays as it is.
    files::insertSearchPath(files::writableFolder() + "tmp/");
    const auto put = [](const std::string& layout, const std::string& content) {
        files::write("tmp/" + layout, content);
        // Without this, a layout that has been read before could be used again instead of the new
        // content.
        files::forget();
    };
    put("Resource_Center.json", "{");
    // Each drag moves the town 400 to the left, until the building can be tapped.
    for (int n = 0; n < 3; ++n)
        drag({700, 40}, {300, 40});
    // The second attempt shows that the first has left the town usable. Each one adds its own
    // error to those checked at the end.
    for (int attempt = 0; attempt < 2; ++attempt) {
        tapOn("Panel_drink_factory");
        pass(0.5);
        look("broken");
        EXPECT_THAT(text("Mention_Text"), testing::HasSubstr("请稍后再试"));
        tapOn("Button_Sure");
    }
    tapOn("Players");
    pass(1);
    // The whole layout is read before it is damaged, since it is needed again further down to mend
    // the town. The roster is open meanwhile, so the damage is only met on the way back.
    const std::string town = *files::read("mainInterface.json");
    put("mainInterface.json", town.substr(0, town.size() / 2));
    tapOn("Button_close");
    pass(1);
    ASSERT_EQ(stage::runningScene()->name(), "LoginScene");
    EXPECT_THAT(text("Mention_Text"), testing::HasSubstr("打不开"));
    tapOn("Button_Sure");
    logIn();
    EXPECT_EQ(stage::runningScene()->name(), "LoginScene") << "and no loader over it";
    tapOn("Button_Sure");

    put("mainInterface.json", town);
    logIn();
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
    // The order and the number count: one error for each tap on the building, and a single one for
    // the town, although a login with the same damaged layout follows.
    EXPECT_THAT(std::exchange(errors, {}),
        testing::ElementsAre("building: There is no layout Resource_Center.json",
            "building: There is no layout Resource_Center.json",
            "scene 3: There is no layout mainInterface.json"));
}

TEST_F(TownTest, MusicThatWasSwitchedOffStaysOff)
{
    // Unless music plays at first, the checks below would prove nothing. They come after both
    // changes of scene, as either could start it again.
    EXPECT_TRUE(audio::musicPlaying());
    cGameSave::settings().bMusic = false;
    soundManager::stopBackgroundMusic();
    tapOn("Players");
    pass(1);
    EXPECT_FALSE(audio::musicPlaying());
    tapOn("Button_close");
    pass(1);
    EXPECT_FALSE(audio::musicPlaying());
}

TEST_F(TownTest, MatchesAreDecidedByTheGamesTables)
{
    EXPECT_GT(match_report::preCalcPlayer(global_data::player_data["100001"], true, true), 0);
}

// This builds on StageTest because TownTest would already log in with a complete package. The
// package here has only the file with the mentions, so the start fails at a table.
TEST_F(StageTest, AMissingTableIsNamedBeforeTheGameEnds)
{
    const std::string folder = testing::TempDir() + "start_" + std::to_string(getpid());
    std::filesystem::create_directories(folder + "/package");
    std::filesystem::copy_file(BUILD_DIR "/kit/Global_Mention.json", folder + "/package/Global_Mention.json");
    files::start(folder + "/package", folder);
    app::start("127.0.0.1", 1);
    pass(0.5);
    EXPECT_THAT(stage::runningScene()->get<TextLabel>("Mention_Text").text(),
        testing::HasSubstr("playerlist_pve.txt"));
    tapOn("Button_Sure");
    // The game closes only after the button is tapped, so that the reason can be read first.
    EXPECT_TRUE(stage::closing());
    std::filesystem::remove_all(folder);
}

}
