// All the game's sounds: short effects by name, and one piece of music at a time. The user's settings are
// asked at each call.
#pragma once

#include <array>
#include <string_view>

#include "core/value.h"

namespace soundManager {

inline constexpr std::string_view SFX_EXT = ".wav";

inline constexpr std::string_view SND_SFX_WHISTLE = "whistling.wav";
inline constexpr std::string_view SND_SFX_FOOTSTEP_NORMAL = "footstepsNormal.wav";
inline constexpr std::string_view SND_SFX_BOUNCE = "bounce.wav";
inline constexpr std::string_view SND_SFX_NET = "NetString.wav";
inline constexpr std::string_view SND_SFX_SKILLCAST = "skillCasting.wav";
inline constexpr std::string_view SND_SFX_CATCH = "catching.wav";
inline constexpr std::string_view SND_SFX_DUNK = "dunk.wav";
inline constexpr std::string_view SND_SFX_REBOUND = "backboard.wav";
inline constexpr std::string_view SND_SFX_VICTORY = "victory.wav";
inline constexpr std::string_view SND_SFX_DEFEAT = "defeat.wav";
inline constexpr std::string_view SND_SFX_CHEER = "cheers.wav";
inline constexpr std::string_view SND_SFX_LOUDCHEER = "loudCheers.wav";
inline constexpr std::string_view SND_SFX_LEVELUP = "levelUp.wav";
inline constexpr std::string_view SND_SFX_DRINK = "drinking.wav";
inline constexpr std::string_view SND_SFX_LIGHTNING = "lightning.mp3";
inline constexpr std::string_view SND_SFX_SHOUT = "SkillShout.wav";

// What a match loads before it begins: these and the calls of the crowd.
inline constexpr std::array all_sfx{SND_SFX_WHISTLE, SND_SFX_FOOTSTEP_NORMAL, SND_SFX_BOUNCE, SND_SFX_NET,
    SND_SFX_SKILLCAST, SND_SFX_CATCH, SND_SFX_DUNK, SND_SFX_REBOUND, SND_SFX_VICTORY, SND_SFX_DEFEAT,
    SND_SFX_CHEER, SND_SFX_LOUDCHEER, SND_SFX_LEVELUP, SND_SFX_DRINK, SND_SFX_LIGHTNING, SND_SFX_SHOUT};
inline constexpr std::array<std::string_view, 8> all_assault{"assault1.wav", "assault2.wav", "cheering.mp3",
    "defence.mp3", "ingame_1.mp3", "ingame_2.mp3", "ingame_3.mp3", "ingame_4.mp3"};

// Called like a function, it plays its file when the user wants effects.
struct Sound {
    std::string_view file;
    void operator()() const;
};

inline constexpr Sound playSound_Whistle{SND_SFX_WHISTLE};
inline constexpr Sound playSound_Net{SND_SFX_NET};
inline constexpr Sound playSound_Dunk{SND_SFX_DUNK};
inline constexpr Sound playSound_Ball_rebound{SND_SFX_REBOUND};
inline constexpr Sound playSound_Shoe_squeak{SND_SFX_FOOTSTEP_NORMAL};
inline constexpr Sound playSound_catch{SND_SFX_CATCH};
inline constexpr Sound playSound_victory{SND_SFX_VICTORY};
inline constexpr Sound playSound_defeat{SND_SFX_DEFEAT};
inline constexpr Sound playSound_drink{SND_SFX_DRINK};
inline constexpr Sound playSound_levelup{SND_SFX_LEVELUP};
inline constexpr Sound playSound_loudcheer{SND_SFX_LOUDCHEER};
inline constexpr Sound playSound_light{SND_SFX_LIGHTNING};
inline constexpr Sound playSound_shout{SND_SFX_SHOUT};
inline constexpr Sound playSound_VS{"doorClosedForMatchStart.wav"};

void playSound_Ball_bounce();                   // every second call is heard
void playSound_cheer();                         // one call in three
void playSound_assault();                       // any of the crowd's calls
void playSound_skillCast(const Value& skillId); // the skill's own sound, if it has one

// Loops until another piece is asked for; asking for the one that plays changes nothing. What is asked for
// while music is off stays silent.
void playBackgroundMusic(std::string_view file);
void playMainBGMusic();
void stopBackgroundMusic();
void pauseBackgroundMusic();
void resumeBackgroundMusic();

void reset(); // as when the game starts; silence

}
