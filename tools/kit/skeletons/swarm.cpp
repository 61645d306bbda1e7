/*
 * Turns outline lines into moving swarms in two steps. A swarm line becomes one bone with a slot
 * for each member, and a fly line becomes keys for the bone and the slot of one member at a time.
 * For these a path is worked out over ages from 0 to 1, and a second class lays the ages onto the
 * clip's time and cuts lives that run past its end. What differs between members is drawn from
 * dice seeded with the seed and the member's number, so a change in the order of draws changes
 * every flight.
 */
#include "swarm.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "core/text.h"
#include "skeleton_pictures.h"
#include "wish.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

// What may follow the times of a flight. A bare word such as aim is looked up by its text, the
// others by their key.
constexpr std::array<std::string_view, 13> known{
    "life", "from", "round", "go", "stray", "out", "fall", "sway", "size", "turn", "bright", "aim", "seed"};

struct Place {
    double x = 0, y = 0;
};

Place pairOf(const Line& line, std::string_view key, double x, double y)
{
    const std::vector<double> pair = pairIn(line, key, x, y);
    return {pair[0], pair[1]};
}

double numberOf(const Line& line, std::string_view key, double otherwise)
{
    return pairIn(line, key, otherwise, otherwise).front();
}

double rounded(double value, double unit)
{
    return std::round(value / unit) * unit;
}

// One member's way through its life; `age` runs from 0 to 1.
class Way {
public:
    // The dice must stay the first field: fields are made in the order of their declaration, and
    // those after it draw from it. Each member flies near the middle of its own sector: member 3
    // of 10 with a draw of 0.2 heads for 3.2 / 10 of the circle, about 115 degrees.
    Way(const Line& line, std::size_t member, std::size_t count)
        : dice(static_cast<std::uint64_t>(numberOf(line, "seed", 1)) * 1000 + member)
        , direction((static_cast<double>(member) + dice.between(-0.3, 0.3)) / static_cast<double>(count) * 2
              * std::numbers::pi)
        , out(numberOf(line, "out", 0) * dice.between(0.55, 1.05))
        , fall(numberOf(line, "fall", 0))
        , sway(numberOf(line, "sway", 0) * dice.between(0.6, 1.2))
        , phase(dice.between(0, 2 * std::numbers::pi))
    {
        const double round = numberOf(line, "round", 0);
        const Place from = pairOf(line, "from", 0, 0), go = pairOf(line, "go", 0, 0),
                    stray = pairOf(line, "stray", 0, 0);
        // Spread evenly, so that no gaps open.
        const double across = (static_cast<double>(member) + dice.roll()) / static_cast<double>(count);
        // With from=40,10 a member at 0.25 across starts at x = -20, and its height is drawn
        // between -10 and 10. A circle from round is added to that.
        start = {std::cos(direction) * round + from.x * (across * 2 - 1),
            std::sin(direction) * round + dice.between(-from.y, from.y)};
        // Braces evaluate from left to right, so x always draws before y.
        way = {go.x + dice.between(-stray.x, stray.x), go.y + dice.between(-stray.y, stray.y)};
    }

    Place at(double age) const
    {
        const double slowing = 1 - (1 - age) * (1 - age);
        // With out=-100 a member is 100 away at age 0, 75 at 0.5 and in the middle at 1. With
        // out=100 it is 75 away at age 0.5 already.
        const double away = out >= 0 ? out * slowing : out * (age * age - 1);
        return {start.x + way.x * age + std::cos(direction) * away
                + sway * (std::sin(phase + age * 2 * std::numbers::pi) - std::sin(phase)),
            start.y + way.y * age + std::sin(direction) * away - fall * age * age};
    }

    // Degrees from upright, counter-clockwise.
    double heading(double age) const
    {
        // Looks a little back and ahead, but not beyond the life's ends. The 90 comes off because
        // atan2 counts from the x axis.
        const Place a = at(std::max(0.0, age - 0.05)), b = at(std::min(1.0, age + 0.05));
        return std::atan2(b.y - a.y, b.x - a.x) * 180 / std::numbers::pi - 90;
    }

    Dice dice;

private:
    double direction, out, fall, sway, phase;
    Place start, way;
};

// Keys of one property over a life that may run beyond the clip's end and then goes on at its start.
class Track {
public:
    Track(double born, double lives, double clipLength)
        : birth(born)
        , life(lives)
        , length(clipLength)
    {
    }

    // Born at 0.8 with a life of 0.5 in a clip of 1, a member reaches the seam at age 0.4. Both
    // the clip's end and its start get a key for that age, and age 1 lands at 0.3.
    template <class Property> Value keys(const std::vector<double>& ages, const Property& property) const
    {
        const Value before = Value::list(), after = Value::list(); // the seam at the clip's end
        const double seam = (length - birth) / life;
        // A life cut to end with the clip gives a seam of about 1; the margin keeps rounding from
        // making a crossing of it.
        const bool crosses = seam < 1 - 1e-9;
        const auto put = [&](const Value& to, double time, double age) {
            const Value key = property(age);
            key.insertAt(1, rounded(time, 0.001));
            to.push(key);
        };
        if (crosses)
            put(after, 0, seam);
        for (const double age : ages)
            if (!crosses || age < seam)
                put(before, birth + age * life, age);
        if (crosses) {
            put(before, length, seam);
            for (const double age : ages)
                if (age > seam)
                    put(after, (age - seam) * life, age);
        }
        // The part after the seam has the earlier times, so it goes first and the keys stay in
        // order of time.
        for (const Value& key : before)
            after.push(key);
        return after;
    }

private:
    double birth, life, length;
};

Value faded(double percent)
{
    return Value::list({colours::hex(colours::white.alpha(percent / 100))});
}

}

namespace swarm {

Line members(const Line& swarm)
{
    const Word& kind = swarm.words.front();
    const auto word = [&](std::string key, std::string text) {
        return Word{std::move(key), std::move(text), false, kind.place};
    };
    const std::string name = nameIn(swarm);
    const Word* const shows = findWord(swarm, "shows");
    const std::string pictures = shows ? shows->text : name;
    const auto choice = text::split(std::string_view(pictures), ",");
    Line bone{{word("", "bone"), word("name", name)}, {}};
    // These place the swarm as a whole, so the bone takes them and the slots stay at 0,0.
    for (const Word& own : swarm.words)
        if (own.key == "at" || own.key == "turn" || own.key == "scale")
            bone.words.push_back(own);
    const auto count = static_cast<std::size_t>(numberOf(swarm, "count", 10));
    // The pictures take turns: with shows=spark,star the odd numbers get spark and the even ones
    // star.
    for (std::size_t i = 0; i < count; ++i)
        bone.children.push_back(
            {{word("", "slot"), word("name", name + '/' + std::to_string(i + 1)),
                 word("shows", text::replace(choice[i % choice.size()], "#", std::to_string(i + 1))),
                 word("at", "0,0"), word("fade", "0")},
                {}});
    if (saysOnly(swarm, "adds"))
        for (Line& slot : bone.children)
            slot.words.push_back(word("", "adds"));
    return bone;
}

Tracks flight(const Line& line, std::size_t member, std::size_t count, double clipLength)
{
    // An unknown word fails at its own place; otherwise a misspelt key would quietly leave its
    // default in force.
    for (auto word = line.words.begin() + 3; word < line.words.end(); ++word)
        if (std::ranges::find(known, word->key.empty() ? word->text : word->key) == known.end())
            fail(word->place, "a flight has no \"" + (word->key.empty() ? word->text : word->key) + '"');
    const std::size_t colon = line.words.size() > 2 ? line.words[2].text.find(':') : std::string::npos;
    if (colon == std::string::npos)
        fail(line.place(), "expected: SWARM fly FIRST:LAST ...");
    const std::string& times = line.words[2].text;
    const double first = outline::number({"", times.substr(0, colon), false, line.place()}),
                 last = outline::number({"", times.substr(colon + 1), false, line.place()});

    const Way way(line, member, count);
    Dice dice = way.dice;
    // Neighbours set out at different times, else the swarm would turn like a clock's hand.
    const double turn = std::fmod(static_cast<double>(member) * 0.618 + 0.1, 1);
    // Members 0, 1 and 2 get turns of 0.1, 0.718 and 0.336. The cap leaves each at least 0.01 of
    // the clip, as the track divides by the life.
    const double birth = std::min(first + (last - first) * turn, clipLength - 0.01);
    const bool goesRound = last >= clipLength; // else all of them arrive before the end
    // A life that goes round is at most one clip long, else a member would meet its own next life.
    const double life = std::min(
        numberOf(line, "life", 1) * dice.between(0.75, 1.15), goesRound ? clipLength : clipLength - birth);
    const Track track(birth, life, clipLength);

    const std::vector<double> curve{0, 0.12, 0.25, 0.4, 0.55, 0.7, 0.85, 1};
    const std::vector<double> ends{0, 1};
    const Place size = pairOf(line, "size", 1, 1);
    const double large = dice.between(0.7, 1.2), bright = numberOf(line, "bright", 100);
    const double from = dice.between(0, 360), turns = numberOf(line, "turn", 0) * (dice.chance(0.5) ? 1 : -1);

    Tracks tracks{Value::record(), Value::record()};
    tracks.bone.set("move", track.keys(curve, [&](double age) {
        const Place place = way.at(age);
        return Value::list({rounded(place.x, 0.1), rounded(place.y, 0.1)});
    }));
    tracks.bone.set("scale", track.keys(ends, [&](double age) {
        // Here the pair means start and end: size=1,0.3 gives 0.65 at half the life, times the
        // member's own size.
        const double now = rounded(large * (size.x + (size.y - size.x) * age), 0.01);
        return Value::list({now, now});
    }));
    // If a line has both aim and turn, aim wins.
    if (saysOnly(line, "aim"))
        tracks.bone.set("rotate",
            track.keys(curve, [&](double age) { return Value::list({rounded(way.heading(age), 0.1)}); }));
    else if (turns != 0)
        tracks.bone.set("rotate",
            track.keys(ends, [&](double age) { return Value::list({rounded(from + turns * age, 0.1)}); }));
    // The ages are the corners of the fade, but the seam may ask for one between them: at
    // bright=100, age 0.075 and age 0.8 both give 50.
    tracks.slot.set("colour", track.keys({0, 0.15, 0.6, 1}, [&](double age) {
        return faded(age == 0 || age == 1 ? 0
                : age < 0.15              ? bright * age / 0.15
                : age > 0.6               ? bright * (1 - age) / 0.4
                                          : bright);
    }));
    return tracks;
}

}
