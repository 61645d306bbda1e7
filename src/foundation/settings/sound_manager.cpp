/*
 * Plays effects and music as far as the user's settings allow. Effects are started and forgotten,
 * apart from a count of bounces; of music the last piece asked for is remembered, so that asking
 * for it again doesn't restart it.
 */
#include "foundation/settings/sound_manager.h"

#include "core/files.h"
#include "core/random.h"
#include "engine/stage/audio.h"
#include "foundation/data/global_data.h"
#include "foundation/settings/game_save.h"

namespace {

constexpr std::string_view mainMusic = "me against you.mp3";
constexpr int callsForOneCheer = 3;

struct State {
    unsigned bounces = 0; // that were asked for while effects were on
    std::string music;    // last asked for
} state;

bool wantsEffects()
{
    return cGameSave::settings().bSfx;
}

}

namespace soundManager {

void Sound::operator()() const
{
    if (wantsEffects())
        audio::play(file);
}

void playSound_Ball_bounce()
{
    // Calls made while effects are off aren't counted. The first, third and fifth of the others
    // are heard.
    if (wantsEffects() && state.bounces++ % 2 == 0)
        audio::play(SND_SFX_BOUNCE);
}

void playSound_cheer()
{
    if (wantsEffects() && chance::integer(1, callsForOneCheer) == 1)
        audio::play(SND_SFX_CHEER);
}

void playSound_assault()
{
    // The draw runs from 1 to the number of calls, hence the 1 taken off for the index.
    if (wantsEffects())
        audio::play(all_assault[std::size_t(chance::integer(1, int(all_assault.size()))) - 1]);
}

void playSound_skillCast(const Value& skillId)
{
    if (!wantsEffects())
        return;
    const std::string own = global_data::skill_fx[skillId]["SOUND"].text();
    audio::play(own.empty() ? std::string(SND_SFX_SKILLCAST) : own + std::string(SFX_EXT));
}

void playBackgroundMusic(std::string_view file)
{
    // Remembered even while music is off. Once it is on again, asking for the same piece starts
    // it, as nothing is playing.
    if (file != state.music) {
        audio::stopMusic();
        state.music = file;
    }
    if (cGameSave::settings().bMusic && !audio::musicPlaying())
        audio::playMusic(files::fullPath(file).value_or(std::string(file)));
}

void playMainBGMusic()
{
    playBackgroundMusic(mainMusic);
}

void stopBackgroundMusic()
{
    audio::stopMusic();
}

void pauseBackgroundMusic()
{
    audio::pauseMusic();
}

void resumeBackgroundMusic()
{
    audio::resumeMusic();
}

void reset()
{
    audio::stopMusic();
    state = {};
}

}
