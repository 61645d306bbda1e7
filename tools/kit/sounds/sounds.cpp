/*
 * Turns text files into sound files in two stages. First, products reads the texts, unrolls their
 * name families and makes one Product per sound or song, whose function holds its own copy of the
 * line. When that function runs for a sound, effect adds the child lines as layers into one shared
 * buffer, limits its peak, halves the rate and encodes the result. Layer reads the keyed words of
 * such a child line and supplies the defaults.
 */
#include "sounds.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "core/text.h"
#include "synth.h"
#include "templates.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

// 22050, enough for pitches up to 11025 Hz. The 2 is tied to the loop in effect that joins samples
// in pairs, so change both together.
constexpr int effectRate = synth::rate / 2; // effects need no more, and stay small

// One layer's words.
class Layer {
public:
    explicit Layer(const Line& words)
        : line(words)
    {
    }

    double number(std::string_view key, double otherwise) const
    {
        const Word* const word = find(key);
        return word ? outline::number(*word) : otherwise;
    }

    // "880" or "A5", or two of them for a way from one to the other.
    std::pair<double, double> pitch(std::string_view key, double otherwise) const
    {
        const Word* const word = find(key);
        if (!word)
            return {otherwise, otherwise};
        // "880,440" gives {880, 440}. A single "A5" is both front and back, so {880, 880}, a pitch
        // that stays.
        std::vector<double> all;
        for (const std::string_view part : text::split(word->text, ","))
            all.push_back(std::isdigit(static_cast<unsigned char>(part.front()))
                    ? outline::number({std::string(key), std::string(part), false, word->place})
                    : synth::pitchOf(synth::noteNumber(part)));
        return {all.front(), all.back()};
    }

    synth::Envelope envelope() const
    {
        // In the order of Envelope's fields: length, attack, body.
        return {number("for", 0.2), number("attack", 0.004), number("body", 0)};
    }

    synth::Wave wave() const
    {
        // In the order of the enum Wave, because the index found here is cast to it: "square" is
        // at 2, and so is Wave::square.
        constexpr std::array<std::string_view, 5> names{"sine", "triangle", "square", "saw", "bell"};
        const Word* const word = find("wave");
        if (!word)
            return synth::Wave::sine;
        const auto found = std::ranges::find(names, word->text);
        if (found == names.end())
            fail(
                word->place, "wave: expected sine, triangle, square, saw or bell, not \"" + word->text + '"');
        return static_cast<synth::Wave>(found - names.begin());
    }

    synth::Tone tone(double from, double to) const
    {
        return {wave(), from, to, envelope(), number("level", 0.5), number("vibrato", 0), number("speed", 6)};
    }

private:
    const Word* find(std::string_view key) const
    {
        // When a key is given twice, the first one counts.
        const auto found = std::ranges::find(line.words, key, &Word::key);
        return found == line.words.end() ? nullptr : &*found;
    }

    // Only a reference: the line must outlive the Layer, as it does in play.
    const Line& line;
};

void play(synth::Samples& samples, const Line& line)
{
    const Layer layer(line);
    const std::string& kind = line.words.front().text;
    const int times = static_cast<int>(layer.number("times", 1));
    for (int n = 0; n < times; ++n) {
        // With at=1, times=3 and every=0.2 the repeats start at 1, 1.2 and 1.4 seconds.
        const double at = layer.number("at", 0) + n * layer.number("every", 0.1);
        if (kind == "tone") {
            const auto [from, to] = layer.pitch("pitch", 440);
            synth::add(samples, at, layer.tone(from, to));
        } else if (kind == "noise") {
            const auto [from, to] = layer.pitch("pitch", 1000);
            synth::add(samples, at,
                synth::Hiss{
                    from, to, layer.number("sharp", 1), layer.envelope(), layer.number("level", 0.5)});
        } else if (kind == "crowd") {
            // The seed is the same for each repeat, so times=3 gives one crowd three times over,
            // not three different ones.
            const auto seed = static_cast<std::uint64_t>(layer.number("seed", 1));
            synth::add(samples, at,
                synth::Crowd{layer.pitch("pitch", 260).first, static_cast<int>(layer.number("voices", 26)),
                    layer.envelope(), layer.number("level", 0.5), seed});
        } else if (kind == "notes") {
            // The words without a key, except the kind in front, are the notes. Each starts `step`
            // after the one before, whatever its length: by default 0.1 seconds apart but 0.2
            // long, so neighbours overlap.
            double when = at;
            for (const Word& word : line.words)
                if (word.key.empty() && &word != &line.words.front()) {
                    const double pitch = synth::pitchOf(synth::noteNumber(word.text));
                    synth::add(samples, when, layer.tone(pitch, pitch));
                    when += layer.number("step", 0.1);
                }
        } else
            fail(line.place(), "expected tone, noise, notes or crowd, not \"" + kind + '"');
    }
}

}

namespace sounds {

std::vector<PackageFile> effect(const Line& sound)
{
    if (sound.words.size() < 2)
        fail(sound.place(), "expected: sound NAME.wav");
    synth::Samples samples;
    for (const Line& layer : sound.children)
        play(samples, layer);
    // Done before the halving, which keeps the bound: the mean of two samples is never louder than
    // the louder one.
    synth::limit(samples);
    // Each pair becomes its mean, which also softens the highest pitches that the lower rate can't
    // hold. With an odd count the last sample is dropped: 5 samples become 2.
    synth::Samples half(samples.size() / 2);
    for (std::size_t n = 0; n < half.size(); ++n)
        half[n] = (samples[n * 2] + samples[n * 2 + 1]) / 2;
    const std::string& name = sound.words[1].text;
    return {{name, synth::encoded(name, {half}, effectRate)}};
}

std::vector<Product> products(const std::string& assets)
{
    std::vector<Product> products;
    // No definitions are added and the words are handed back as they are, so expand serves here to
    // unroll the braces in names.
    const Templates families([](const std::vector<Word>& words) { return words; });
    for (const outline::Source& source : outline::readFolder(assets + "/sounds", ".txt"))
        for (const Line& line : families.expand(outline::parse(source.text, source.file))) {
            const std::string& kind = line.words.front().text;
            if ((kind != "sound" && kind != "song") || line.words.size() < 2)
                fail(line.place(), "expected: sound NAME.wav or song NAME.mp3");
            // The line is captured by value, since the expanded lines are gone after this loop
            // while the function lives on in the product.
            products.push_back({line.words[1].text, everyWord(line),
                [line, make = kind == "song" ? music : effect] { return make(line); }});
        }
    return products;
}

}
