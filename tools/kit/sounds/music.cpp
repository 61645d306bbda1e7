// Plays the songs of assets/sounds/: chords, steps and drums on a few soft instruments in one room.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>
#include <optional>

#include "core/text.h"
#include "sounds.h"
#include "synth.h"

using outline::fail;
using outline::Line;
using outline::Word;
using synth::Samples;

namespace {

// A step is a quarter of a beat, so a bar has four beats. Each chord of a part fills one bar.
constexpr int stepsInBar = 16;

// --- harmony

struct Chord {
    int root;               // 0: C
    std::vector<int> tones; // above the root
};

// Splits the name into root and kind: "F#m7" is "F#" and "m7", and "C" has the empty kind, the
// plain major chord.
Chord chordIn(const std::string& name, const outline::Place& place)
{
    const std::map<std::string, std::vector<int>, std::less<>> kinds{{"", {0, 4, 7}}, {"m", {0, 3, 7}},
        {"7", {0, 4, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"m7", {0, 3, 7, 10}}, {"6", {0, 4, 7, 9}},
        {"add9", {0, 4, 7, 14}}, {"m9", {0, 3, 7, 10, 14}}, {"maj9", {0, 4, 7, 11, 14}}, {"sus4", {0, 5, 7}},
        {"7sus4", {0, 5, 7, 10}}, {"sus2", {0, 2, 7}}, {"5", {0, 7, 12}}};
    // No kind begins with # or b, so such a second letter can only belong to the root.
    const std::size_t letters = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
    const auto kind = kinds.find(name.substr(letters));
    if (kind == kinds.end())
        fail(place, "there is no chord \"" + name + '"');
    // The remainder drops the octave and leaves a root from 0 to 11, which noteOf and voicing
    // count on.
    return {synth::noteNumber(name.substr(0, letters)) % 12, kind->second};
}

// "1" is the root, "3", "5" and "7" the tones above it, "8" and "9" the first two of them an octave higher.
// None for what is no degree.
std::optional<double> noteOf(const Chord& chord, char degree, int lowest)
{
    constexpr std::string_view degrees = "135789";
    const std::size_t step = degrees.find(degree);
    if (step == degrees.npos)
        return std::nullopt;
    // The place in the string is the place among the tones; "8" and "9", at 4 and 5, go back to
    // tones 0 and 1.
    const std::size_t index = step < 4 ? step : step - 4;
    // The first note from lowest upwards that has the chord's root: for C and a lowest of 55 that
    // is 55 + (0 - 7 + 12) % 12 = 60. The inner 12 keeps the remainder from going below 0.
    const int root = lowest + (chord.root - lowest % 12 + 12) % 12;
    // A chord of three tones has no "7", so that degree sounds the root an octave higher.
    return root + (index < chord.tones.size() ? chord.tones[index] : 12) + (step < 4 ? 0 : 12);
}

// All tones around the middle of the keyboard, so that chords follow each other without leaps. Where there
// are four, the root is left to the bass: it would rub against the seventh.
std::vector<double> voicing(const Chord& chord, int lowest)
{
    std::vector<double> notes;
    // Each tone is folded into the octave that begins at lowest: C major from 55 gives 60, 64 and
    // 55. The remainder of a negative number is negative in C++, hence the second 12.
    for (std::size_t n = chord.tones.size() > 3 ? 1 : 0; n < chord.tones.size(); ++n)
        notes.push_back(lowest + ((chord.root + chord.tones[n] - lowest) % 12 + 12) % 12);
    return notes;
}

// --- instruments: each adds a note of so many seconds

using Play = std::function<void(Samples& to, double at, double note, double seconds, double level)>;

struct Instrument {
    Play play;
    // 0 marks a drum: for x and X playSteps then plays one note instead of a voicing, and the
    // drums ignore its pitch.
    int lowest;  // its roots lie from here on
    double side; // -1 left, 1 right
    double room; // how much of it is heard from the walls
};

void electricPiano(Samples& to, double at, double note, double seconds, double level)
{
    // Rings for longer than it is held, and for half a second at least, so short steps run into
    // each other. Since notes are added to the track, they may overlap.
    const double pitch = synth::pitchOf(note), length = std::max(0.5, seconds * 1.4);
    synth::add(to, at, synth::Tone{synth::Wave::bell, pitch, pitch, {length, 0.006, 0.05}, level * 0.2});
    synth::add(
        to, at, synth::Tone{synth::Wave::sine, pitch * 2, pitch * 2, {length * 0.5, 0.004, 0}, level * 0.03});
}

void pad(Samples& to, double at, double note, double seconds, double level)
{
    for (const double detune : {0.9965, 1.0, 1.0035}) {
        const double pitch = synth::pitchOf(note) * detune;
        synth::add(to, at,
            synth::Tone{synth::Wave::triangle, pitch, pitch, {seconds + 0.7, 0.5, 0.55}, level * 0.055});
    }
}

// The quieter tone an octave above lasts a quarter of a second at most, so a long note goes on
// with its low tone alone.
void bass(Samples& to, double at, double note, double seconds, double level)
{
    const double pitch = synth::pitchOf(note);
    synth::add(
        to, at, synth::Tone{synth::Wave::sine, pitch, pitch, {seconds * 1.1, 0.008, 0.5}, level * 0.42});
    synth::add(to, at,
        synth::Tone{
            synth::Wave::triangle, pitch * 2, pitch * 2, {std::min(0.25, seconds), 0.004, 0}, level * 0.08});
}

// The tone two octaves up lasts 0.07 seconds whatever the note's length, so it marks only the
// start.
void pluck(Samples& to, double at, double note, double seconds, double level)
{
    const double pitch = synth::pitchOf(note), length = std::max(0.35, seconds);
    synth::add(to, at, synth::Tone{synth::Wave::triangle, pitch, pitch, {length, 0.003, 0}, level * 0.2});
    synth::add(to, at, synth::Tone{synth::Wave::sine, pitch * 4, pitch * 4, {0.07, 0.002, 0}, level * 0.05});
}

void lead(Samples& to, double at, double note, double seconds, double level)
{
    const double pitch = synth::pitchOf(note);
    synth::add(to, at,
        synth::Tone{synth::Wave::triangle, pitch * 0.985, pitch, {seconds * 1.15, 0.025, 0.6}, level * 0.17,
            0.004, 5.2});
    synth::add(to, at,
        synth::Tone{
            synth::Wave::sine, pitch * 2, pitch * 2, {seconds, 0.03, 0.4}, level * 0.035, 0.004, 5.2});
}

void brass(Samples& to, double at, double note, double seconds, double level)
{
    const double pitch = synth::pitchOf(note);
    for (const double detune : {0.997, 1.003})
        synth::add(to, at,
            synth::Tone{synth::Wave::saw, pitch * detune, pitch * detune,
                {std::max(0.16, seconds), 0.018, 0.5}, level * 0.07});
}

// Like the other drums it takes neither note nor seconds: a stroke held with "-" sounds the same
// as a short one.
void kick(Samples& to, double at, double, double, double level)
{
    synth::add(to, at, synth::Tone{synth::Wave::sine, 132, 44, {0.26, 0.001, 0.1}, level * 0.75});
}

void snare(Samples& to, double at, double, double, double level)
{
    synth::add(to, at, synth::Hiss{2100, 1500, 0.7, {0.17, 0.001, 0}, level * 0.26});
    synth::add(to, at, synth::Tone{synth::Wave::sine, 215, 160, {0.1, 0.001, 0}, level * 0.22});
}

void rim(Samples& to, double at, double, double, double level)
{
    synth::add(to, at, synth::Tone{synth::Wave::triangle, 830, 700, {0.05, 0.001, 0}, level * 0.2});
    synth::add(to, at, synth::Hiss{2600, 2600, 1, {0.03, 0.001, 0}, level * 0.12});
}

void hat(Samples& to, double at, double, double, double level)
{
    synth::add(to, at, synth::Hiss{6700, 6700, 1.2, {0.05, 0.001, 0}, level * 0.2});
}

void shaker(Samples& to, double at, double, double, double level)
{
    synth::add(to, at, synth::Hiss{5600, 6200, 1, {0.08, 0.03, 0}, level * 0.14});
}

// Three bursts within 0.023 seconds, of which only the last has a long tail.
void clap(Samples& to, double at, double, double, double level)
{
    for (const double late : {0.0, 0.011, 0.023})
        synth::add(
            to, at + late, synth::Hiss{1350, 1250, 1.5, {late > 0.02 ? 0.16 : 0.02, 0.001, 0}, level * 0.3});
}

// The names are the words songs use for their voices, and also the keys of a song's tracks. The
// table is made once and stays, so a Voice can keep a reference into it. The three values 55, 31
// and 67 all leave 7 when divided by 12, so the roots of all pitched instruments run from G up to
// F#.
const std::map<std::string, Instrument, std::less<>>& instruments()
{
    static const std::map<std::string, Instrument, std::less<>> all{
        {"piano", {electricPiano, 55, -0.2, 0.3}},
        {"pad", {pad, 55, 0.15, 0.5}},
        {"bass", {bass, 31, 0, 0.02}},
        {"pluck", {pluck, 67, 0.4, 0.45}},
        {"lead", {lead, 67, 0.05, 0.4}},
        {"brass", {brass, 55, -0.35, 0.3}},
        {"kick", {kick, 0, 0, 0.03}},
        {"snare", {snare, 0, 0.08, 0.22}},
        {"rim", {rim, 0, 0.3, 0.3}},
        {"hat", {hat, 0, -0.3, 0.08}},
        {"shaker", {shaker, 0, 0.45, 0.1}},
        {"clap", {clap, 0, -0.1, 0.3}},
    };
    return all;
}

// --- the room: echoes so dense that they are none any more

class Room {
public:
    explicit Room(double spread)
    {
        // The lengths are in samples. A spread of 1.03 makes 1603 of 1557, so that the two sides
        // echo differently. The lines start out silent.
        for (std::size_t n = 0; n < combs.size(); ++n)
            combs[n].line.resize(static_cast<std::size_t>(lengths[n] * spread));
        for (std::size_t n = 0; n < passes.size(); ++n)
            passes[n].line.resize(static_cast<std::size_t>(passLengths[n] * spread));
    }

    // Takes one sample and gives one back. The lines remember what came before, so the samples
    // must come in their order.
    double next(double in)
    {
        double out = 0;
        for (Echo& comb : combs) {
            // The place at hand was last written one full line ago, so it holds the echo that is
            // due. It must be read before the new sample goes in.
            float& old = comb.line[comb.at++ % comb.line.size()];
            out += old;
            // Follows the echo by only 55 percent a sample, so high tones fade sooner than low
            // ones. The 0.78 in the next line is below 1, which lets the echoes die away.
            comb.dull += (old - comb.dull) * 0.55;
            old = static_cast<float>(in + comb.dull * 0.78);
        }
        out /= static_cast<double>(combs.size());
        // Each pass makes several echoes of one: a single 1 comes out as -0.5 at once, as 1 after
        // the line's length, then as 0.5 and 0.25.
        for (Echo& pass : passes) {
            float& old = pass.line[pass.at++ % pass.line.size()];
            const double delayed = old;
            old = static_cast<float>(out + delayed * 0.5);
            out = delayed - out * 0.5;
        }
        return out;
    }

private:
    struct Echo {
        std::vector<float> line;
        std::size_t at = 0;
        double dull = 0;
    };
    static constexpr std::array<double, 4> lengths{1557, 1617, 1491, 1422};
    static constexpr std::array<double, 2> passLengths{556, 341};
    std::array<Echo, 4> combs;
    std::array<Echo, 2> passes;
};

// --- songs

struct Part {
    std::vector<Chord> chords; // one a bar
    // These point into the song's own lines, which must live as long as the part.
    std::vector<const Line*> voices;
};

class Song {
public:
    // Reads tempo, swing and all parts, but leaves the play lines to played(), so a play may stand
    // above the part it names. A tempo of 120 gives steps of 0.125 seconds. Of two parts with one
    // name the later counts.
    explicit Song(const Line& song)
        : line(song)
    {
        for (const Word& word : song.words)
            if (word.key == "tempo")
                step = 60 / outline::number(word) / 4;
            else if (word.key == "swing")
                swing = outline::number(word);
        for (const Line& child : song.children)
            if (child.words.front().text == "part" && child.words.size() > 1)
                parts[child.words[1].text] = readPart(child);
            else if (child.words.front().text != "play")
                fail(child.place(), "expected: part NAME or play NAME ...");
    }

    // Strings the parts together in the order of the play lines. The tracks keep what was added to
    // them, so call this once for each Song.
    std::vector<Samples> played()
    {
        double at = 0;
        for (const Line& child : line.children)
            if (child.words.front().text == "play")
                for (auto word = child.words.begin() + 1; word != child.words.end(); ++word) {
                    const auto part = parts.find(word->text);
                    if (part == parts.end())
                        fail(word->place, "there is no part \"" + word->text + '"');
                    playPart(part->second, at);
                    // Four chords at 0.125 seconds a step take 4 * 16 * 0.125 = 8 seconds. Swing
                    // moves steps but does not lengthen a bar.
                    at += static_cast<double>(part->second.chords.size()) * stepsInBar * step;
                }
        return mixed(static_cast<std::size_t>(at * synth::rate));
    }

private:
    // Unknown instruments fail here, so playPart can look them up without a check. Steps and notes
    // are read only when the part is played.
    static Part readPart(const Line& lines)
    {
        Part part;
        for (const Line& voice : lines.children)
            if (voice.words.front().text == "chords") {
                // Several chords lines add up to one row of bars.
                for (auto word = voice.words.begin() + 1; word != voice.words.end(); ++word)
                    part.chords.push_back(chordIn(word->text, word->place));
            } else if (instruments().contains(voice.words.front().text) && voice.words.size() > 1)
                part.voices.push_back(&voice);
            else
                fail(voice.place(),
                    "expected chords or an instrument and its steps, not \"" + voice.words.front().text
                        + '"');
        // The chords set the length of the part; without them its voices would have no bars to
        // play in.
        if (part.chords.empty())
            fail(lines.place(), "a part needs chords");
        return part;
    }

    // Every second step comes late when a song swings.
    double timeOf(std::size_t number) const
    {
        // With swing=0.3 and steps of 0.125 seconds, step 1 sounds at 0.1625 instead of 0.125, and
        // step 2 stays at 0.25.
        return (static_cast<double>(number) + (number % 2 == 1 ? swing : 0)) * step;
    }

    void playPart(const Part& part, double start)
    {
        for (const Line* const voice : part.voices) {
            // The first use of an instrument makes its track, and later lines add to the same one.
            // References into a std::map stay good while other tracks are added.
            Voice what{
                instruments().at(voice->words.front().text), tracks[voice->words.front().text], 1, "", {}};
            // Words of steps are joined, so bars may be written apart. The level counts for the
            // whole line wherever it stands, as nothing plays before all words are read.
            for (auto word = voice->words.begin() + 1; word != voice->words.end(); ++word)
                if (word->key == "level")
                    what.level = outline::number(*word);
                else if (word->text.find(':') != std::string::npos)
                    what.melody.push_back(*word);
                else
                    what.steps += word->text;
            // Steps win: if a line has both steps and notes with a colon, only the steps are
            // played.
            if (what.steps.empty())
                playMelody(what, start);
            else
                playSteps(what, part, start, voice->place());
        }
    }

    struct Voice {
        const Instrument& instrument;
        Samples& track;
        double level;
        std::string steps;
        std::vector<Word> melody;
    };

    // "1..5..8." are degrees of the bar's chord, "x" is all of it or a drum's stroke, "X" a strong one, "-"
    // goes on with what sounds. The steps begin anew when the part is longer.
    void playSteps(const Voice& voice, const Part& part, double start, const outline::Place& place)
    {
        const std::string& steps = voice.steps;
        // Sixteen signs are played once in every bar, 32 once in two bars. Any other number runs
        // on over the bar lines.
        const std::size_t count = part.chords.size() * stepsInBar;
        for (std::size_t n = 0; n < count; ++n) {
            const char sign = steps[n % steps.size()];
            // A "-" was already counted by the note before it; with none before it, it is silent
            // like a dot.
            if (sign == '.' || sign == '-')
                continue;
            // "x---" is held for four steps. Holding may cross bars and the point where the steps
            // begin anew, but not the part's end, and the note keeps the chord it started with.
            std::size_t held = 1;
            while (n + held < count && steps[(n + held) % steps.size()] == '-')
                ++held;
            const Chord& chord = part.chords[n / stepsInBar];
            std::vector<double> notes{0};
            if (sign != 'x' && sign != 'X') {
                const std::optional<double> note = noteOf(chord, sign, voice.instrument.lowest);
                if (!note)
                    fail(
                        place, std::string("expected steps of 1 3 5 7 8 9 x X - and ., not '") + sign + '\'');
                notes = {*note};
            } else if (voice.instrument.lowest > 0)
                notes = voicing(chord, voice.instrument.lowest);
            // No two strokes are quite alike.
            const double touch = voice.level * (sign == 'X' ? 1.25 : 1)
                * (0.92 + 0.08 * std::sin(static_cast<double>(n) * 2.4));
            // The touch lies between 0.84 and 1 times the level, and 1.25 times that for X. It
            // depends only on the step's number, so a part sounds the same each time it is played.
            for (const double note : notes)
                voice.instrument.play(
                    voice.track, start + timeOf(n), note, static_cast<double>(held) * step, touch);
        }
    }

    // E5:4 is a note of four steps, -:2 a rest of two.
    void playMelody(const Voice& voice, double start)
    {
        // Counts steps, not seconds: "E5:4 -:2 G5:2" sets out at 0, 4 and 6. A melody is neither
        // repeated nor cut, so one longer than its part runs on into what follows.
        std::size_t at = 0;
        for (const Word& word : voice.melody) {
            const std::size_t colon = word.text.find(':');
            // Lengths are whole steps; a fraction is dropped.
            const auto length = static_cast<std::size_t>(
                outline::number({"", word.text.substr(colon + 1), false, word.place}));
            if (const std::string name = word.text.substr(0, colon); name != "-")
                voice.instrument.play(voice.track, start + timeOf(at), synth::noteNumber(name),
                    static_cast<double>(length) * step, voice.level);
            at += length;
        }
    }

    // What still sounds at the end goes on at the beginning, so that the song can go round.
    std::vector<Samples> mixed(std::size_t length)
    {
        std::vector<Samples> sides(2, Samples(length));
        Samples send(length);
        for (auto& [name, track] : tracks) {
            const Instrument& instrument = instruments().at(name);
            // Side -1 gives an angle of 0, the middle 45 degrees and side 1 gives 90. The squares
            // of cosine and sine add up to 1, so an instrument keeps its loudness wherever it
            // stands.
            const double right = (instrument.side + 1) * std::numbers::pi / 4;
            for (std::size_t n = 0; n < track.size(); ++n) {
                // A track may be longer than the song; the remainder puts what rings past the end
                // on top of the beginning.
                sides[0][n % length] += track[n] * static_cast<float>(std::cos(right) * 1.3);
                sides[1][n % length] += track[n] * static_cast<float>(std::sin(right) * 1.3);
                send[n % length] += track[n] * static_cast<float>(instrument.room);
            }
        }
        for (std::size_t side = 0; side < 2; ++side) {
            Room room(side == 0 ? 1 : 1.03);
            // Up to two seconds of the song's end go through the room first and their sound is
            // dropped. The lines then already hold the last echoes when the first sample comes, so
            // the loop has no gap in its room.
            const std::size_t before = std::min<std::size_t>(length, synth::rate * 2);
            for (std::size_t n = length - before; n < length; ++n)
                room.next(send[n]);
            // Where many notes meet, the sum may go beyond 1; tanh bends it back smoothly instead
            // of cutting it off.
            for (std::size_t n = 0; n < length; ++n)
                sides[side][n]
                    = std::tanh(static_cast<float>((sides[side][n] + room.next(send[n]) * 0.9) * 0.9));
        }
        // Starting above 0 avoids a division by zero for a silent song and limits the gain to 70.
        // Both sides share one peak, else the balance between left and right would shift.
        double peak = 0.01;
        for (const Samples& side : sides)
            for (const float sample : side)
                peak = std::max(peak, std::abs(static_cast<double>(sample)));
        for (Samples& side : sides)
            for (float& sample : side)
                sample *= static_cast<float>(0.7 / peak); // music stays behind the effects
        return sides;
    }

    // Only a reference: the line must outlive the Song.
    const Line& line;
    // Without a tempo the step is that of tempo 100.
    double step = 0.15, swing = 0; // seconds; a share of a step
    std::map<std::string, Part, std::less<>> parts;
    // One for each instrument that was played, whatever the number of parts and lines, so that
    // mixed() places each in the room once.
    std::map<std::string, Samples, std::less<>> tracks;
};

}

namespace sounds {

std::vector<PackageFile> music(const Line& song)
{
    // The sides are returned by value, so the Song may end with this statement.
    const std::vector<Samples> sides = Song(song).played();
    std::vector<PackageFile> files;
    // Words without a key are file names. The song is encoded once, for the first of them, and the
    // others get a copy of the same bytes.
    for (auto word = song.words.begin() + 1; word != song.words.end(); ++word)
        if (word->key.empty())
            files.push_back(
                {word->text, files.empty() ? synth::encoded(word->text, sides) : files.front().bytes});
    return files;
}

}
