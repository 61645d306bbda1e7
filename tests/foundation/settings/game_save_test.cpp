// The settings file: what is kept, and what a damaged one leaves of it.
#include "foundation/settings/game_save.h"

#include "foundation/support.h"

namespace {

struct GameSaveTest : GameTest {
    // The settings are shared by the whole process. GameTest has already set up a folder of its
    // own for the test, so reloading finds no save.bin there and drops what an earlier test chose.
    GameSaveTest() { cGameSave::reload(); }
};

// Saves first and then reads the file back, so the tests compare everything that is written, with
// the order of its keys.
std::string all()
{
    cGameSave::save_record();
    return *files::read(files::writableFolder() + "save.bin");
}

}

TEST_F(GameSaveTest, KeepsWhatWasChosen)
{
    cGameSave::settings() = {{2, 5}, true, false, false, 2, "25"};
    cGameSave::save_record();
    // Empties the settings in memory, so that what comes back can only be from the file.
    cGameSave::settings() = {};
    cGameSave::reload();
    EXPECT_EQ(all(),
        R"({"cur_server":[2,5],"bMusic":true,"bSfx":false,"bAutoSkill":false,"match_speed":2,"serverid":"25"})");
}

TEST_F(GameSaveTest, TakesOnlySoundValuesFromTheFile)
{
    const std::string usual
        = R"({"cur_server":[1,1],"bMusic":true,"bSfx":true,"bAutoSkill":false,"match_speed":1,"serverid":""})";
    // Each value is judged by itself. In the first case the music stays off although "volume" is
    // unknown and dropped; in the others a wrong type or a number out of range, such as speed 9 or
    // 1.5, gives way to the default.
    const struct {
        std::string file, settings;
    } cases[]{
        {R"({"bMusic": false, "volume": 3})",
            R"({"cur_server":[1,1],"bMusic":false,"bSfx":true,"bAutoSkill":false,"match_speed":1,"serverid":""})"},
        {R"({"cur_server": [0, 1], "bMusic": "no", "bSfx": 0, "match_speed": 9, "serverid": 25})", usual},
        {R"({"cur_server": "1,1", "match_speed": 1.5})", usual},
        {R"([true, false])", usual},
    };
    for (const auto& [file, settings] : cases) {
        files::write("save.bin", file);
        cGameSave::reload();
        EXPECT_EQ(all(), settings) << file;
    }
}

TEST_F(GameSaveTest, ADamagedFileIsToldOfOnce)
{
    files::write("save.bin", R"({"bMusic": fal)");
    cGameSave::reload();
    EXPECT_TRUE(cGameSave::settings().bMusic);
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("save.bin")));
    EXPECT_EQ(scene->get<Widget>("Mention_Text").text(), "设置文件已损坏，\n已恢复默认设置。");
    // The error and the alert are cleared away, so anything on the scene after the second reload
    // would be a new complaint.
    errors.clear();
    scene->removeChildren();
    pass(5);
    cGameSave::reload(); // as the next start does
    EXPECT_THAT(scene->children(), testing::IsEmpty());
}
