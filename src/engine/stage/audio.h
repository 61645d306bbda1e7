// Sound effects and the one piece of music. A missing file or device is silence.
#pragma once

#include <functional>
#include <string_view>

namespace audio {

// By name, through the search paths; wav or mp3.
void play(std::string_view effect); // at most 16 at once, 4 of one file; more are dropped
void preload(std::string_view effect);
void unload(std::string_view effect); // ends it where it sounds

void playMusic(std::string_view fullPath); // loops, instead of what was playing
void stopMusic();
void pauseMusic();
void resumeMusic();
bool musicPlaying(); // also while paused, and where there is no device

// For tests: hears of every effect that is to be played, and whether it sounds.
void setListener(std::function<void(std::string_view effect, bool sounds)> listener);

}
