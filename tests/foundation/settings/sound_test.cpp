// Sounds follow the user's settings, and some of them their own whims.
#include "foundation/settings/sound_manager.h"

#include "core/random.h"
#include "engine/stage/audio.h"
#include "foundation/data/data_state.h"
#include "foundation/settings/game_save.h"
#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Collects the names of the effects in the order they are played. Settings, tables and the sound
// manager's own memory are shared by the process, so they are put back after each test.
struct SoundTest : GameTest {
    SoundTest()
    {
        audio::setListener([this](std::string_view effect, bool) { heard.emplace_back(effect); });
    }
    void TearDown() override
    {
        // The listener holds a pointer to this fixture and has to go before the fixture does.
        audio::setListener({});
        // Forgets the count of bounces, or the next test might start with a silent one.
        soundManager::reset();
        global_data::state = {};
        cGameSave::settings() = {};
        GameTest::TearDown();
    }
    std::vector<std::string> heard;
};

}

TEST_F(SoundTest, EverySecondBounceIsHeardAndSilentOnesDoNotCount)
{
    soundManager::playSound_Ball_bounce();
    // A bounce while effects are off is not counted. The next one is therefore the second and
    // stays silent, and the one after it is heard.
    cGameSave::settings().bSfx = false;
    soundManager::playSound_Ball_bounce();
    EXPECT_EQ(heard.size(), 1u);
    cGameSave::settings().bSfx = true;
    soundManager::playSound_Ball_bounce();
    EXPECT_EQ(heard.size(), 1u);
    soundManager::playSound_Ball_bounce();
    EXPECT_THAT(heard, ElementsAre("bounce.wav", "bounce.wav"));
}

TEST_F(SoundTest, NothingIsDrawnByLotWhileEffectsAreOff)
{
    // Notes the first number that follows from the seed, then seeds again. If one of the three
    // calls drew a number while effects are off, the draw below would give another.
    chance::seed(7);
    const int next = chance::integer(1, 1000000);
    chance::seed(7);
    cGameSave::settings().bSfx = false;
    soundManager::playSound_cheer();
    soundManager::playSound_assault();
    soundManager::playSound_Whistle();
    EXPECT_EQ(chance::integer(1, 1000000), next);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(SoundTest, OneCheerInThreeAndAllCallsOfTheCrowdAreHeard)
{
    chance::seed(1);
    for (int i = 0; i < 900; ++i)
        soundManager::playSound_cheer();
    // A third of 900 is 300 with a standard deviation of about 14, so 60 leaves ample room, and
    // the fixed seed makes the outcome repeatable.
    EXPECT_NEAR(double(heard.size()), 300, 60);
    heard.clear();
    // The choice is by lot, so many calls are made until each name in the list has come up. The
    // sets ignore order and repetition.
    for (int i = 0; i < 200; ++i)
        soundManager::playSound_assault();
    EXPECT_EQ(std::set(heard.begin(), heard.end()),
        std::set<std::string>(soundManager::all_assault.begin(), soundManager::all_assault.end()));
}

TEST_F(SoundTest, ASkillMayHaveItsOwnSound)
{
    // The first skill has a sound of its own, the second a row without one, and skill 9 no row at
    // all. The last two fall back to the usual sound. An id finds its row as a number or as text.
    global_data::state.fields[global_data::DATA::skill_fx]
        = {{"500003", {{"SOUND", "lightningStrike"}}}, {"500004", {}}};
    for (const Value& skill : {Value(500003), Value("500003"), Value(500004), Value(9)})
        soundManager::playSound_skillCast(skill);
    EXPECT_THAT(heard,
        ElementsAre("lightningStrike.wav", "lightningStrike.wav", "skillCasting.wav", "skillCasting.wav"));
}

TEST_F(SoundTest, MusicIsRememberedWhileItIsOff)
{
    cGameSave::settings().bMusic = false;
    soundManager::playMainBGMusic();
    EXPECT_FALSE(audio::musicPlaying());
    cGameSave::settings().bMusic = true;
    // The call made while music was off must not count as playing, or this one would have nothing
    // to start.
    soundManager::playMainBGMusic();
    EXPECT_TRUE(audio::musicPlaying());
    // Another piece ends this one, even when it can't be played itself.
    soundManager::playBackgroundMusic("missing.mp3");
    EXPECT_FALSE(audio::musicPlaying());
    soundManager::playMainBGMusic();
    EXPECT_TRUE(audio::musicPlaying());
    soundManager::stopBackgroundMusic();
    EXPECT_FALSE(audio::musicPlaying());
    // Stopping also forgets the current piece, so asking for the same one again starts it.
    soundManager::playMainBGMusic();
    EXPECT_TRUE(audio::musicPlaying());
}
