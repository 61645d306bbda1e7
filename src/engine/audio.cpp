/*
 * Plays short effects and one looping piece of music through SDL_mixer. The functions at the end
 * pass their work to a single player, which is made, and the device opened, by whichever of them
 * runs first; only setting the listener does without it. Effects are read whole, decoded once and
 * cached by name, while music is loaded from its path each time. Without a device effects stay
 * silent, but the listener still hears of each attempt and music still counts as playing.
 */
#include "engine/audio.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

#include <SDL_mixer.h>

#include "core/files.h"
#include "core/log.h"

namespace {

constexpr int mostAtOnce = 16, mostOfOneFile = 4;
constexpr int samplesPerSecond = 44100;
constexpr int samplesAhead = 1024; // 23 ms: a whistle comes with its picture

using Effect = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;
using Music = std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)>;

class Player {
public:
    Player()
        : open(Mix_OpenAudio(samplesPerSecond, MIX_DEFAULT_FORMAT, 2, samplesAhead) == 0)
    {
        if (open)
            Mix_AllocateChannels(mostAtOnce);
        else
            logging::write(std::string("there will be no sound: ") + SDL_GetError());
        // Drops failed loads along with good ones, so the next use of a name reads its file again.
        files::onForget([this] { effects.clear(); });
    }

    ~Player()
    {
        // Members are destroyed only after this body, which would be after the device is closed,
        // so chunks and music are freed here first.
        effects.clear();
        music.reset();
        if (open)
            Mix_CloseAudio();
    }

    // None when it is missing, damaged, or there is no device.
    Mix_Chunk* effect(std::string_view name)
    {
        if (!open)
            return nullptr;
        if (const auto known = effects.find(name); known != effects.end())
            return known->second.get();
        Effect loaded = load(name);
        // A failed load is stored too, so a bad file is read and logged once, not at every play.
        // The map owns the chunk: the pointer lasts until the name is unloaded or the cache
        // cleared.
        return effects.emplace(name, std::move(loaded)).first->second.get();
    }

    bool play(std::string_view name)
    {
        Mix_Chunk* const wanted = effect(name);
        if (!wanted)
            return false;
        int same = 0;
        // A channel still names its last chunk after it has ended, so it counts only while
        // playing. With four running, a fifth play of the same file answers false; so does any
        // play when all 16 channels are busy.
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
        // Set before the device is looked at, so a file that exists counts as playing even when
        // nothing can be heard.
        playing = true;
        if (!open)
            return;
        music.reset(Mix_LoadMUS(std::string(path).c_str()));
        if (!music || Mix_PlayMusic(music.get(), -1) != 0) {
            logging::write("music " + std::string(path) + " can't be played: " + SDL_GetError());
            playing = false;
        }
    }

    void stopMusic()
    {
        // Freeing the music also halts it.
        music.reset();
        playing = false;
    }

    bool isOpen() const { return open; }
    bool musicPlaying() const { return playing; }

private:
    static Effect load(std::string_view name)
    {
        const std::optional<std::string> bytes = files::read(name);
        if (!bytes) {
            logging::write("there is no sound " + std::string(name));
            return {nullptr, Mix_FreeChunk};
        }
        // The chunk holds its own decoded samples, so the bytes need to last only for this call;
        // the 1 has the reader over them closed as well.
        Effect loaded(
            Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes->data(), int(bytes->size())), 1), Mix_FreeChunk);
        const bool isEmpty = loaded && loaded->alen == 0;
        if (!loaded || isEmpty)
            logging::write("sound " + std::string(name)
                + " can't be played: " + (isEmpty ? "there is nothing in it" : SDL_GetError()));
        if (isEmpty)
            loaded.reset();
        return loaded;
    }

    bool open;
    std::map<std::string, Effect, std::less<>> effects; // what can't be played is kept as none
    Music music{nullptr, Mix_FreeMusic};
    bool playing = false; // true without a device, too
};

// The device is opened with the first sound.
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
    // Pausing leaves the playing flag alone, so paused music still counts as playing.
    if (player().isOpen())
        Mix_PauseMusic();
}

void resumeMusic()
{
    if (player().isOpen())
        Mix_ResumeMusic();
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
