/*
 * Computes sound sample by sample and encodes it. The add functions hand mix a function that
 * answers for one age after another, and mix adds the answers to what the buffer holds; so sounds
 * may overlap, and their sum may pass 1 until limit scales it down. Phases, filters and dice carry
 * state from one sample to the next, which makes the order of these calls part of the result.
 * encoded then interleaves finished channels and has libsndfile write them into a string through
 * callbacks.
 */
#include "synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include <sndfile.h>

namespace synth {

namespace {

constexpr double turn = 2 * std::numbers::pi;

// `phase` counts whole turns, not radians, and `age` is in seconds. The sums of sines stop at the
// fifth harmonic, so up to 4410 Hz (a tenth of the rate) nothing folds back as a false pitch.
double waveAt(Wave wave, double phase, double age)
{
    const double part = phase - std::floor(phase);
    switch (wave) {
    case Wave::sine:
        return std::sin(turn * phase);
    case Wave::triangle:
        // Starts at its top: 1 at part 0, 0 at a quarter, -1 at the half.
        return 4 * std::abs(part - 0.5) - 1;
    case Wave::square: // a few of its harmonics: softer than the pure one
        return (std::sin(turn * phase) + std::sin(3 * turn * phase) / 3 + std::sin(5 * turn * phase) / 6)
            * 0.9;
    case Wave::saw:
        return (std::sin(turn * phase) + std::sin(2 * turn * phase) / 2 + std::sin(3 * turn * phase) / 3
                   + std::sin(4 * turn * phase) / 4.5 + std::sin(5 * turn * phase) / 6)
            * 0.6;
    case Wave::bell: // its high part dies away first
        // One sine shifts the phase of another. The shift shrinks from 1.4 to about 0.15 after a
        // quarter of a second, which leaves nearly a pure sine. 3.01 instead of 3 keeps the
        // overtones slightly out of tune, as in metal.
        return (std::sin(turn * phase + 1.4 * std::exp(-age * 9) * std::sin(turn * phase * 3.01))) * 0.95;
    }
    return 0;
}

// Lets through what lies around a pitch.
class Band {
public:
    // A state-variable filter: each call moves `low` and `band` on by one sample, so every sound
    // needs a Band of its own. A higher sharpness means less damping and a narrower band; it must
    // not be 0.
    double next(double in, double pitch, double sharpness)
    {
        // Capped near 6785 Hz, because this kind of filter becomes unstable as the pitch nears a
        // sixth of the rate.
        const double f = 2 * std::sin(std::numbers::pi * std::min(pitch, rate / 6.5) / rate);
        low += f * band;
        const double high = in - low - band / sharpness;
        band += f * high;
        return band;
    }

private:
    double low = 0, band = 0;
};

std::size_t sampleAt(double time)
{
    // Times before zero count as zero, since a negative number can't be cast to an unsigned one.
    return static_cast<std::size_t>(std::max(0.0, time) * rate);
}

// Calls for each sample with its age in seconds, and adds the answer.
template <class Next> void mix(Samples& to, double at, double length, const Next& next)
{
    const std::size_t first = sampleAt(at), count = sampleAt(length);
    // Grows with silence and never shrinks: a sound of 0.5 seconds at 1 second needs 44100 + 22050
    // = 66150 samples, and a longer buffer stays as it is.
    to.resize(std::max(to.size(), first + count));
    for (std::size_t n = 0; n < count; ++n)
        to[first + n] += static_cast<float>(next(static_cast<double>(n) / rate));
}

double between(double from, double to, double share)
{
    // Equal shares are equal musical steps: halfway from 440 to 1760 is 880, an octave from both.
    // `from` must not be 0.
    return from * std::pow(to / from, share);
}

}

double Envelope::at(double time) const
{
    if (time >= length || time < 0)
        return 0;
    const double up = attack > 0 ? std::min(1.0, time / attack) : 1;
    // The fade starts after the attack or after the body, whichever is later. With body 1 it
    // starts at `length`, so the division below, reached only when time is from `fading` up to
    // `length`, never divides by zero.
    const double fading = std::max(attack, length * body);
    const double down = time < fading ? 1 : std::exp(-5 * (time - fading) / (length - fading));
    // The last bit goes to zero evenly, so that nothing clicks.
    return up * down * std::min(1.0, (length - time) / 0.004);
}

void add(Samples& to, double at, const Tone& tone)
{
    double phase = 0;
    mix(to, at, tone.envelope.length, [&](double age) {
        const double swing = 1 + tone.vibrato * std::sin(turn * tone.vibratoSpeed * age);
        // The phase is summed up step by step, because age times pitch would jump whenever the
        // pitch changes. A vibrato of 0.01 moves the pitch by 1% either way. A length of 0 gives
        // no samples, so this isn't reached.
        phase += between(tone.from, tone.to, age / tone.envelope.length) * swing / rate;
        return waveAt(tone.wave, phase, age) * tone.envelope.at(age) * tone.level;
    });
}

void add(Samples& to, double at, const Hiss& hiss)
{
    // Seeded from the pitches, so the same text gives the same noise each time: 1000 to 1000 gives
    // the seed 8000.
    Dice dice(static_cast<std::uint64_t>(hiss.from * 7 + hiss.to));
    Band band;
    mix(to, at, hiss.envelope.length, [&](double age) {
        const double pitch = between(hiss.from, hiss.to, age / hiss.envelope.length);
        return band.next(dice.between(-1, 1), pitch, hiss.sharpness) * hiss.envelope.at(age) * hiss.level;
    });
}

// Many throats that call "ah", none at the same pitch or moment, before a murmur.
void add(Samples& to, double at, const Crowd& crowd)
{
    Dice dice(crowd.seed);
    const double length = crowd.envelope.length;
    constexpr double vowel[] = {1, 0.9, 1.1, 0.8, 0.35, 0.2, 0.18}; // of the harmonics
    for (int voice = 0; voice < crowd.voices; ++voice) {
        // From 0.62 to 1.74 times the pitch: 260 Hz spreads over about 160 to 453. Every draw
        // moves the dice on, so adding or reordering one changes all that follows for the same
        // seed.
        const double own = crowd.pitch * std::pow(2, dice.between(-0.7, 0.8)),
                     start = dice.between(0, length * 0.35);
        const double rise = dice.between(0.04, 0.22), shake = dice.between(3, 7),
                     depth = dice.between(0.004, 0.02);
        // Cut so that no shout outlasts the crowd. As the start lies within the first 35%, at
        // least half the length is always left. Draws within braces run from left to right, which
        // keeps them repeatable.
        const Envelope shout{
            std::min(length - start, dice.between(0.5, 1) * length), dice.between(0.05, 0.2), 0.6};
        double phase = 0;
        mix(to, at + start, shout.length, [&](double age) {
            const double share = age / shout.length;
            // The pitch rises to its highest in the middle of the shout and comes back, with a
            // small shake on top.
            phase += own * (1 + rise * std::sin(share * std::numbers::pi))
                * (1 + depth * std::sin(turn * shake * age)) / rate;
            double sound = 0;
            for (std::size_t harmonic = 0; harmonic < std::size(vowel); ++harmonic)
                sound += vowel[harmonic] * std::sin(turn * phase * static_cast<double>(harmonic + 1));
            // The crowd's envelope runs on its own time, hence start + age. Voices out of step add
            // up by the square root of their number, so dividing by it keeps 4 voices and 26 about
            // equally loud.
            return sound * shout.at(age) * crowd.envelope.at(start + age) * crowd.level * 0.35
                / std::sqrt(crowd.voices);
        });
    }
    for (const double pitch : {650.0, 1150.0, 2600.0}) {
        Band band;
        double swell = 1;
        mix(to, at, length, [&](double age) {
            // Wanders slowly around 1, the middle of 0.4 and 1.6: each sample goes 0.0004 of the
            // way to a new draw, so a change takes some 2500 samples, or 57 ms.
            swell += (dice.between(0.4, 1.6) - swell) * 0.0004;
            return band.next(dice.between(-1, 1), pitch, 1.6) * swell * crowd.envelope.at(age) * crowd.level
                * 0.22;
        });
    }
}

int noteNumber(std::string_view name)
{
    // A letter's position is its distance from C in semitones, with the spaces standing for the
    // black keys: D is 2, F is 5, B is 11.
    constexpr std::string_view letters = "C D EF G A B";
    std::size_t at = name.empty() ? letters.npos : letters.find(name.front());
    if (at == letters.npos || name.front() == ' ')
        throw std::runtime_error("there is no note \"" + std::string(name) + '"');
    int number = static_cast<int>(at);
    for (at = 1; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at)
        number += name[at] == '#' ? 1 : -1;
    // Octave 4 when none is given. "Bb2" is 11 - 1 + 3 * 12 = 46, and "A4" is 9 + 60 = 69, the
    // note that pitchOf puts at 440 Hz.
    const int octave = at < name.size() ? std::atoi(std::string(name.substr(at)).c_str()) : 4;
    return number + (octave + 1) * 12;
}

double pitchOf(double note)
{
    return 440 * std::pow(2, (note - 69) / 12);
}

void limit(Samples& samples, double loudest)
{
    double peak = 0;
    for (const float sample : samples)
        peak = std::max(peak, std::abs(static_cast<double>(sample)));
    // Quiet sounds are not raised, and silence never gets to the division. One factor for all
    // samples keeps the balance: a peak of 1.78 halves everything at the default.
    if (peak > loudest)
        for (float& sample : samples)
            sample = static_cast<float>(sample * loudest / peak);
}

namespace {

// Lets the library write into a text.
struct Memory {
    std::string bytes;
    sf_count_t at = 0;
};

// In the order in which SF_VIRTUAL_IO declares them: length, seek, read, write, tell. They must
// capture nothing to become plain C function pointers, so the Memory comes in through the last
// argument.
SF_VIRTUAL_IO memoryCalls()
{
    return {
        [](void* file) { return static_cast<sf_count_t>(static_cast<Memory*>(file)->bytes.size()); },
        [](sf_count_t way, int from, void* file) {
            auto& memory = *static_cast<Memory*>(file);
            const auto size = static_cast<sf_count_t>(memory.bytes.size());
            memory.at = way + (from == SEEK_SET ? 0 : from == SEEK_CUR ? memory.at : size);
            return memory.at;
        },
        [](void* to, sf_count_t count, void* file) {
            auto& memory = *static_cast<Memory*>(file);
            // substr stops at the end of the bytes, so the count returned may be smaller than the
            // one asked for.
            const std::string part
                = memory.bytes.substr(static_cast<std::size_t>(memory.at), static_cast<std::size_t>(count));
            std::ranges::copy(part, static_cast<char*>(to));
            memory.at += static_cast<sf_count_t>(part.size());
            return static_cast<sf_count_t>(part.size());
        },
        [](const void* from, sf_count_t count, void* file) {
            auto& memory = *static_cast<Memory*>(file);
            // Grows only when writing past the end. After a seek back the bytes are overwritten in
            // place, which a WAV header needs: its sizes are known only once the sound is written.
            const auto end = static_cast<std::size_t>(memory.at + count);
            if (memory.bytes.size() < end)
                memory.bytes.resize(end);
            std::copy_n(static_cast<const char*>(from), count, memory.bytes.begin() + memory.at);
            memory.at += count;
            return count;
        },
        [](void* file) { return static_cast<Memory*>(file)->at; },
    };
}

}

std::string encoded(std::string_view name, const std::vector<Samples>& channels, int samplesPerSecond)
{
    const bool compressed = name.ends_with(".mp3");
    if (!compressed && !name.ends_with(".wav"))
        throw std::runtime_error("a sound is a .wav or an .mp3, not " + std::string(name));
    SF_INFO info{};
    info.samplerate = samplesPerSecond;
    info.channels = static_cast<int>(channels.size());
    info.format = compressed ? SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    Memory memory;
    SF_VIRTUAL_IO calls = memoryCalls();
    SNDFILE* const file = sf_open_virtual(&calls, SFM_WRITE, &info, &memory);
    if (!file)
        throw std::runtime_error(std::string(name) + ": " + sf_strerror(nullptr));
    if (compressed) {
        double quality = 0.6; // 0 is the best, 1 the smallest
        sf_command(file, SFC_SET_COMPRESSION_LEVEL, &quality, sizeof quality);
    }
    // Interleaved, as the library wants it: left 0, right 0, left 1, right 1. The first channel
    // sets the length, so there must be one, and no other may be shorter.
    std::vector<float> frames;
    frames.reserve(channels.front().size() * channels.size());
    for (std::size_t n = 0; n < channels.front().size(); ++n)
        for (const Samples& channel : channels)
            frames.push_back(channel[n]);
    sf_writef_float(file, frames.data(), static_cast<sf_count_t>(channels.front().size()));
    // Closing writes what is still pending, so the bytes are complete only after it.
    sf_close(file);
    // Moved explicitly, since a member of a local is not moved on return by itself.
    return std::move(memory.bytes);
}

}
