/*
 * Plays effects and one looping piece of music through SDL_mixer, and stays silent while no device
 * can be opened. The functions in audio forward to one shared Player, made at the first call. Its
 * ready() opens the device when a sound is first wanted and tries again later if that failed;
 * effects are decoded once and cached by name. The path of the wanted music is remembered apart
 * from the loaded music, so a piece asked for without a device starts as soon as a later call
 * opens one.
 */
#include "engine/stage/audio.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

#include <SDL.h>
#include <SDL_mixer.h>

#include "core/clock.h"
#include "core/files.h"
#include "core/log.h"

namespace {

constexpr int mostAtOnce = 16, mostOfOneFile = 4;
constexpr int samplesPerSecond = 44100;
constexpr int samplesAhead = 1024; // 23 ms: a whistle comes with its picture
constexpr double untilNextTry = 5; // seconds; whoever plugs in his headphones hears the game soon after

using Effect = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;
using Music = std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)>;

class Player {
public:
    Player()
    {
        // The callback keeps this, so the player must stay where it is. Clearing also drops the
        // entries kept as none, whose files are then tried afresh.
        files::onForget([this] { effects.clear(); });
    }

    ~Player()
    {
        // Both must be freed while the mixer is still open; left to the members' own destructors,
        // they would go after Mix_CloseAudio().
        effects.clear();
        music.reset();
        if (open)
            Mix_CloseAudio();
    }

    // None when it is missing, damaged, or there is no device.
    Mix_Chunk* effect(std::string_view name)
    {
        // Decoding needs the open device, whose format the samples are converted to. Returning
        // before the cache is touched keeps a missing device from being remembered as a broken
        // file.
        if (!ready())
            return nullptr;
        if (const auto known = effects.find(name); known != effects.end())
            return known->second.get();
        Effect loaded = load(name);
        return effects.emplace(name, std::move(loaded)).first->second.get();
    }

    bool play(std::string_view name)
    {
        Mix_Chunk* const wanted = effect(name);
        if (!wanted)
            return false;
        int same = 0;
        // A channel still names its last chunk after it has ended, hence the question whether it
        // plays. With four of the same sounding, same is 4 and the fifth is dropped; with all 16
        // channels busy, Mix_PlayChannel() returns -1.
        for (int channel = 0; channel < mostAtOnce; ++channel)
            same += Mix_Playing(channel) && Mix_GetChunk(channel) == wanted;
        return same < mostOfOneFile && Mix_PlayChannel(-1, wanted, 0) >= 0;
    }

    void unload(std::string_view name)
    {
        if (const auto known = effects.find(name); known != effects.end())
            effects.erase(known);
    }

    void playMusic(std::string_view path)
    {
        stopMusic();
        if (!files::exists(path)) {
            logging::write("there is no music " + std::string(path));
            return;
        }
        // Must come before theme is set: ready() starts a remembered theme itself when it opens
        // the device, and the piece would be started twice.
        const bool canPlay = ready();
        theme = path;
        if (canPlay)
            startMusic();
    }

    void stopMusic()
    {
        music.reset();
        theme.clear();
        paused = false;
    }

    void pauseMusic(bool pause)
    {
        // Remembered even without a device, so that startMusic() can pause a piece that begins
        // later.
        paused = pause;
        if (open)
            pause ? Mix_PauseMusic() : Mix_ResumeMusic();
    }

    bool musicPlaying()
    {
        // Asked for its effect: it may open the device and start the theme, and if that piece
        // can't be played, startMusic() clears theme and the answer is false.
        ready();
        return !theme.empty();
    }

private:
    // Opens the device with the first sound, or later, when there is one at last.
    bool ready()
    {
        if (open || clocks::monotonic() < nextTry)
            return open;
        const bool isFirst = nextTry == 0;
        nextTry = clocks::monotonic() + untilNextTry;
        if (SDL_WasInit(SDL_INIT_AUDIO)) { // by the last try
            if (SDL_GetNumAudioDevices(0) == 0)
                return false;                  // the driver would only fill the terminal with its complaints
            // Mix_OpenAudio() starts the subsystem again and so chooses a driver anew.
            SDL_QuitSubSystem(SDL_INIT_AUDIO); // another driver may suit now
        }
        open = Mix_OpenAudio(samplesPerSecond, MIX_DEFAULT_FORMAT, 2, samplesAhead) == 0;
        if (open) {
            Mix_AllocateChannels(mostAtOnce);
            if (!theme.empty())
                startMusic();
        } else if (isFirst)
            logging::write(std::string("there is no sound yet: ") + SDL_GetError());
        return open;
    }

    void startMusic()
    {
        music.reset(Mix_LoadMUS(theme.c_str()));
        if (!music || Mix_PlayMusic(music.get(), -1) != 0) {
            // Written before stopMusic(), which clears the path.
            logging::write("music " + theme + " can't be played: " + SDL_GetError());
            stopMusic();
        } else if (paused)
            Mix_PauseMusic();
    }

    static Effect load(std::string_view name)
    {
        const std::optional<std::string> bytes = files::read(name);
        if (!bytes) {
            logging::write("there is no sound " + std::string(name));
            return {nullptr, Mix_FreeChunk};
        }
        Effect loaded(
            Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), int(bytes->size())), 1), Mix_FreeChunk);
        const bool isEmpty = loaded && loaded->alen == 0;
        if (!loaded || isEmpty)
            logging::write("sound " + std::string(name)
                + " can't be played: " + (isEmpty ? "there is nothing in it" : SDL_GetError()));
        if (isEmpty) {
            if (SDL_MIXER_VERSION_ATLEAST(2, 8, 0))
                loaded->allocated = 0; // its samples have been freed already
            loaded.reset();
        }
        return loaded;
    }

    bool open = false;
    double nextTry = 0;                                 // to open it, on the monotonic clock
    std::map<std::string, Effect, std::less<>> effects; // what can't be played is kept as none
    Music music{nullptr, Mix_FreeMusic};
    std::string theme; // the music's path, while it plays or would do so if there were a device
    bool paused = false;
};

Player& player()
{
    static Player only;
    return only;
}

std::function<void(std::string_view, bool)>& listener()
{
    static std::function<void(std::string_view, bool)> hears;
    return hears;
}

}

namespace audio {

void play(std::string_view effect)
{
    const bool sounds = player().play(effect);
    if (listener())
        listener()(effect, sounds);
}

void preload(std::string_view effect)
{
    player().effect(effect);
}

void unload(std::string_view effect)
{
    player().unload(effect);
}

void playMusic(std::string_view fullPath)
{
    player().playMusic(fullPath);
}

void stopMusic()
{
    player().stopMusic();
}

void pauseMusic()
{
    player().pauseMusic(true);
}

void resumeMusic()
{
    player().pauseMusic(false);
}

bool musicPlaying()
{
    return player().musicPlaying();
}

void setListener(std::function<void(std::string_view effect, bool sounds)> hears)
{
    listener() = std::move(hears);
}

}
