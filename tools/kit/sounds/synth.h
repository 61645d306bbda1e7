// Makes sound from nothing: oscillators, noise, envelopes, filters, and the instruments that music is played
// on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "wish.h"

namespace synth {

constexpr int rate = 44100; // samples a second

using Samples = std::vector<float>; // -1 to 1, one channel

enum class Wave { sine, triangle, square, saw, bell };

// How loud a sound is at each moment: it rises within `attack` seconds, and has faded to nothing after
// `length`. `body` is the share of its length for which it keeps up before it fades.
struct Envelope {
    double length = 0.2, attack = 0.004, body = 0;
    double at(double time) const;
};

struct Tone {
    Wave wave = Wave::sine;
    double from = 440, to = 440; // Hz
    Envelope envelope;
    double level = 0.5;
    double vibrato = 0, vibratoSpeed = 6; // a share of the pitch, Hz
};
struct Hiss { // noise around a pitch
    double from = 1000, to = 1000, sharpness = 1;
    Envelope envelope;
    double level = 0.5;
};
struct Crowd {
    double pitch = 260; // of its voices, Hz
    int voices = 26;
    Envelope envelope;
    double level = 0.5;
    std::uint64_t seed = 1;
};

// These add to what there is, from a moment on, and make it longer when needed.
void add(Samples& to, double at, const Tone& tone);
void add(Samples& to, double at, const Hiss& hiss);
void add(Samples& to, double at, const Crowd& crowd);

// "C4" is the middle C, "F#3", "Bb2"; none: an error that names it.
int noteNumber(std::string_view name);
double pitchOf(double note); // Hz

// As loud as it may be, but never clipped.
void limit(Samples& samples, double loudest = 0.89);

// An encoded file; the name's ending says which: ".wav" or ".mp3". One or two channels of the same length.
std::string encoded(std::string_view name, const std::vector<Samples>& channels, int samplesPerSecond = rate);

}
