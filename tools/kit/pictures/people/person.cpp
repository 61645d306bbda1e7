/*
 * Turns a wish into the finished looks of one player: a seed feeds the dice, the dice propose
 * skin, hair, beard, mood, features and kit, and what the wish names takes the place of the
 * proposal. The rolls come from one Dice in a fixed order, so adding, dropping or swapping one
 * changes the players of existing seeds. A named club then replaces the kit's colours, and the
 * settings for well-known people are applied last, so that they win over what was derived before.
 * The colour of a shirt number is worked out separately, from the finished looks.
 */
#include "person.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "clubs.h"

using colours::lighter;
using colours::white;

namespace {

// Ordered from light to dark; the thresholds on the skin's index in hairFor and person rely on it.
constexpr std::array<std::string_view, 8> skins{
    "#f6cba6", "#eab98e", "#d99e6f", "#c4855a", "#a56a43", "#8a5534", "#6f4229", "#573320"};
// The first three are nearly black and are the ones rolled for skins above 2, so new shades belong
// behind them.
constexpr std::array<std::string_view, 8> hairs{
    "#17131c", "#1f1718", "#2c1c17", "#40271a", "#64402a", "#a8702f", "#d9a548", "#b5492a"};

// In the order of the enum in person.h, because chosen turns a position into a value: "fade" at 2
// becomes Hair::fade. The lists below are tied to their enums in the same way.
constexpr std::array<std::string_view, 15> hairNames{"bald", "buzz", "fade", "curls", "afro", "flat-top",
    "cornrows", "dreads", "swept", "parted", "spiky", "bun", "mohawk", "long", "lady"};
constexpr std::array<std::string_view, 9> beardNames{
    "none", "stubble", "moustache", "goatee", "strap", "full", "locks", "long", "bristles"};
constexpr std::array<std::string_view, 4> moodNames{"calm", "smirk", "smile", "fierce"};
constexpr std::array<std::string_view, 3> dressNames{"jersey", "coach", "reporter"};
constexpr std::array<std::string_view, 18> hatNames{"none", "helmet", "plume", "wings", "lion", "crown",
    "pheasant", "beads", "scholar", "official", "turban", "wrap", "quills", "horns", "feathers", "loops",
    "cloud", "knot"};
constexpr std::array<std::string_view, 4> markNames{"none", "patch", "scars", "petal"};

// A roll passed as `otherwise` is made before the call, even if the wish names the field, so the
// later rolls stay in step. An unknown name throws instead of falling back.
template <class Choice, std::size_t count>
Choice chosen(const Wish& wish, std::string_view field, const std::array<std::string_view, count>& names,
    Choice otherwise)
{
    if (!wish.has(field))
        return otherwise;
    const auto found = std::ranges::find(names, wish.text(field));
    if (found == names.end())
        throw std::runtime_error("there is no " + std::string(field) + " \"" + wish.text(field) + '"');
    return static_cast<Choice>(found - names.begin());
}

// Hair that goes with the skin: tight curls and braids mostly with dark ones, straight hair with light ones.
Hair hairFor(int skin, Dice& dice)
{
    // Repeats are weights: fade and curls have two chances in eleven each. Hair::lady is in
    // neither list, so it comes by wish alone.
    constexpr std::array dark{Hair::fade, Hair::buzz, Hair::curls, Hair::afro, Hair::flatTop, Hair::cornrows,
        Hair::dreads, Hair::bald, Hair::mohawk, Hair::fade, Hair::curls};
    constexpr std::array light{Hair::swept, Hair::parted, Hair::spiky, Hair::bun, Hair::buzz, Hair::long_,
        Hair::swept, Hair::parted, Hair::spiky};
    // Skins 0 to 2 take the light list, 4 to 7 the dark one; skin 3 tosses for it, which costs one
    // roll more.
    const bool straight = skin < 3 || (skin == 3 && dice.chance(0.5));
    return straight ? light[dice.pick(light.size())] : dark[dice.pick(dark.size())];
}

// What a list says of somebody whom everybody knows.
void overrule(Person& p, const Wish& wish)
{
    p.woman = wish.value("woman").truth();
    // Drops even a beard that the wish asked for.
    if (p.woman)
        p.beard = Beard::none;
    p.hat = chosen(wish, "hat", hatNames, Hat::none);
    p.mark = chosen(wish, "mark", markNames, Mark::none);
    if (wish.has("face"))
        p.skin = wish.colour("face", "");
    // Colours hair and beard alike, so it has to come before "whiskers", which changes the beard
    // alone.
    if (wish.has("shade"))
        p.hairColour = p.beardColour = wish.colour("shade", "");
    if (wish.has("whiskers"))
        p.beardColour = wish.colour("whiskers", "");
    if (wish.has("iris"))
        p.eyes = wish.colour("iris", "");
    // "eyes" is their size, "iris" above their colour. These numbers are not clamped to -1 to 1.
    p.eyeSize = wish.number("eyes", p.eyeSize);
    p.brow = wish.number("brow", p.brow);
    p.jaw = wish.number("jaw", p.jaw);
}

}

Person person(const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)) * 7919 + 11);
    Person p;
    // Clamped because it indexes skins: a wished 9 becomes 7.
    const int skin = std::clamp(static_cast<int>(wish.number("skin", dice.pick(skins.size()))), 0, 7);
    p.skin = colours::fromHex(skins[skin]);
    p.hair = chosen(wish, "hair", hairNames, hairFor(skin, dice));
    const int shade = skin > 2 ? dice.pick(3) : dice.pick(hairs.size());
    p.beardColour = colours::fromHex(hairs[shade]);
    p.hairColour = skin > 3 && dice.chance(0.08) ? colours::fromHex("#e8cf8a") : p.beardColour;
    // Skins 0 and 1 get blue in half of the cases, the lighter brown in 0.15 and the dark one in
    // 0.35.
    p.eyes = colours::fromHex(skin < 2 && dice.chance(0.5) ? "#3f7fae"
            : dice.chance(0.3)                             ? "#6b4a22"
                                                           : "#3a2415");
    constexpr std::array beards{Beard::none, Beard::none, Beard::stubble, Beard::stubble, Beard::goatee,
        Beard::full, Beard::strap, Beard::moustache, Beard::full};
    p.beard = chosen(wish, "beard", beardNames, beards[dice.pick(beards.size())]);
    p.mood = chosen(wish, "mood", moodNames, static_cast<Mood>(dice.pick(4)));
    p.dress = chosen(wish, "dress", dressNames, Dress::jersey);
    p.headband = wish.has("headband") ? wish.value("headband").truth() : dice.chance(0.24);
    for (double* feature : {&p.jaw, &p.chin, &p.brow, &p.nose, &p.lips, &p.eyeSize, &p.bulk})
        *feature = dice.between(-1, 1);
    p.turn = dice.chance(0.5) ? 1 : -1;
    constexpr std::array<std::pair<std::string_view, std::string_view>, 8> kits{
        {{"blue", "gold"}, {"red", "white"}, {"violet", "gold"}, {"green", "white"}, {"orange", "night"},
            {"white", "blue"}, {"teal", "white"}, {"night", "cyan"}}};
    const auto& kit = kits[dice.pick(kits.size())];
    p.main = wish.colour("main", kit.first);
    p.second = wish.colour("second", kit.second);
    if (wish.has("club")) {
        const Club& club = clubs::find(wish.text("club"));
        const bool away = wish.text("kit") == "away";
        p.fur = wish.text("kit") == "christmas";
        // With a trim of lightness 0.3 on a jersey of 0.5 the second colour becomes white; on a
        // jersey of 0.7 the trim stays.
        const bool isDark = colours::lightness(club.trim) < 0.45 && colours::lightness(club.jersey) < 0.6;
        p.main = away ? colours::fromHex("#f1f3f8") : club.jersey; // so that two clubs never look alike
        p.second = away ? club.jersey : isDark ? white : club.trim;
    }
    p.number = wish.text("number", std::to_string(dice.pick(55)));
    overrule(p, wish);
    return p;
}

Colour numberColour(const Person& p)
{
    // A jersey of 0.5 with a second colour of 0.6 differs by only 0.1, so the number turns white;
    // on a jersey of 0.9 it would be ink.
    const double ground = colours::lightness(p.main);
    if (std::abs(colours::lightness(p.second) - ground) > 0.22)
        return p.second;
    return ground < 0.72 ? white : style::ink(p.main);
}
