/*
 * Checks effects and music without a loudspeaker: SDL's dummy driver takes the sound, and the
 * files are silence put together here. The listener turns each attempt at an effect into + or -,
 * and play returns these as a string such as ++++-. The sounds last ten seconds or more, so those
 * begun earlier in a test still take up room when the next is tried.
 */
#include "engine/stage/audio.h"

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <vector>

#include <SDL_mixer.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"

namespace {

// Ten seconds of silence, 8 bits a sample.
std::string wave()
{
    constexpr int samples = 10 * 8000;
    // Lowest byte first, as WAV files have it: 80000 in 4 bytes is 80 38 01 00 in hexadecimal.
    const auto number = [](unsigned value, int bytes) {
        std::string result;
        for (int i = 0; i < bytes; ++i)
            result += char(value >> (8 * i) & 255);
        return result;
    };
    // The first size leaves out itself and the 4 letters before it: 4 + 8 + 16 + 8 = 36 bytes,
    // then the samples. Silence is 128, since samples of 8 bits are unsigned and swing about the
    // middle.
    return "RIFF" + number(36 + samples, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2)
        + number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" + number(samples, 4)
        + std::string(samples, char(128));
}

// Silent frames of 417 bytes, 26 ms each.
std::string mp3()
{
    std::string result;
    for (int i = 0; i < 400; ++i)
        result += std::string("\xff\xfb\x90\xc4", 4) + std::string(413, '\0');
    return result;
}

class AudioTest : public testing::Test {
protected:
    AudioTest()
    {
        // Has to come before the first sound, as the device is opened with it.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        std::filesystem::create_directories(folder + "sounds");
        files::start(folder, folder + "writable");
        files::appendSearchPath("sounds");
        for (const char* name : {"a.wav", "b.wav", "c.wav", "d.wav", "e.wav"})
            files::writeExact(folder + "sounds/" + name, wave());
        files::writeExact(folder + "sounds/cheer.mp3", mp3());
        files::writeExact(folder + "sounds/bad.wav", "RIFF, or not");
        audio::setListener([this](std::string_view, bool sounds) { heard += sounds ? '+' : '-'; });
    }

    ~AudioTest() override
    {
        // The listener writes to heard and must go before this object does.
        audio::setListener({});
        audio::stopMusic();
        files::forget(); // what still sounds ends with it
        std::filesystem::remove_all(folder);
    }

    std::string play(const std::vector<std::string>& effects)
    {
        heard.clear();
        for (const std::string& effect : effects)
            audio::play(effect);
        return heard;
    }

    // The process number gives the child process of the last test a folder apart from its
    // parent's.
    const std::string folder = testing::TempDir() + "audio_" + std::to_string(getpid()) + "/";
    std::string heard;
};

}

TEST_F(AudioTest, FourOfOneEffectAndSixteenInAll)
{
    EXPECT_EQ(play({"a.wav", "a.wav", "a.wav", "a.wav", "a.wav"}), "++++-");
    EXPECT_EQ(play({"b.wav", "b.wav", "b.wav", "b.wav", "b.wav"}), "++++-");
    EXPECT_EQ(play({"cheer.mp3", "cheer.mp3", "cheer.mp3", "cheer.mp3", "cheer.mp3"}), "++++-");
    // Twelve sound already, so four more make sixteen, and e is refused although it is the first
    // of its kind.
    EXPECT_EQ(play({"c.wav", "d.wav", "c.wav", "d.wav", "e.wav"}), "++++-");
    audio::unload("b.wav");
    // Unloading ended the four b and made room. Played again, b is loaded anew.
    EXPECT_EQ(play({"e.wav", "b.wav"}), "++");
}

TEST_F(AudioTest, WhatCannotBePlayedIsSilentAndNamedInTheLog)
{
    // The 44 bytes are the header alone, without a single sample.
    files::writeExact(folder + "sounds/empty.wav", wave().substr(0, 44));
    std::string log;
    logging::setListener([&](std::string_view line) { log += line; });
    audio::preload("bad.wav");
    audio::unload("unknown.wav");
    EXPECT_EQ(play({"missing.wav", "bad.wav", "empty.wav", "a.wav"}), "---+");
    // The listener refers to the local log and must not outlive it.
    logging::setListener({});
    for (const char* name : {"missing.wav", "bad.wav", "empty.wav"})
        EXPECT_NE(log.find(name), std::string::npos) << log;
}

TEST_F(AudioTest, MusicPlaysUntilItIsStopped)
{
    const std::string theme = files::fullPath("cheer.mp3").value();
    EXPECT_FALSE(audio::musicPlaying());
    audio::playMusic(theme);
    EXPECT_TRUE(audio::musicPlaying());
    audio::pauseMusic();
    // Paused music still counts as playing.
    EXPECT_TRUE(audio::musicPlaying());
    audio::resumeMusic();
    audio::playMusic(files::fullPath("a.wav").value());
    EXPECT_TRUE(audio::musicPlaying());
    audio::stopMusic();
    EXPECT_FALSE(audio::musicPlaying());
    for (const std::string& silent : {folder + "missing.mp3", folder + "sounds/bad.wav"}) {
        audio::playMusic(theme);
        // Music that cannot be played ends the theme before it all the same.
        audio::playMusic(silent);
        EXPECT_FALSE(audio::musicPlaying()) << silent;
    }
}

// A program of its own, since the device is opened once for all tests.
TEST_F(AudioTest, ADeviceThatAppearsLateIsHeard)
{
    // In this style the child runs the program from the start, so no earlier test has opened the
    // device there.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto plugInLate = [this] {
        setenv("SDL_AUDIODRIVER", "nothing yet", 1);
        clocks::hold(0);
        audio::playMusic(files::fullPath("cheer.mp3").value());
        std::string told = play({"a.wav"});
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        // The clock is held, so time passes here alone, enough for the device to be tried again.
        // The music asked for in vain should then sound as well, without a second call.
        clocks::advance(10);
        told += play({"a.wav"});
        std::cerr << told << (Mix_PlayingMusic() ? " with music" : " without music");
        std::filesystem::remove_all(folder); // nobody else will
        std::exit(0);
    };
    // The text is a pattern, in which a bare + would mean repetition: the first effect is silent,
    // the second heard.
    EXPECT_EXIT(plugInLate(), testing::ExitedWithCode(0), "-\\+ with music");
}
