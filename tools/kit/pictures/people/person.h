// The looks of one invented player: the same on his portrait, his card and on the court.
#pragma once

#include <string>
#include <string_view>

#include "colour.h"
#include "wish.h"

enum class Hair {
    bald,
    buzz,
    fade,
    curls,
    afro,
    flatTop,
    cornrows,
    dreads,
    swept,
    parted,
    spiky,
    bun,
    mohawk,
    long_,
    lady // parted, and falling down her back
};
enum class Beard {
    none,
    stubble,
    moustache,
    goatee,
    strap,
    full,
    locks, // a thin one in three strands, as scholars wear it
    long_, // down to the chest
    bristles
};
enum class Mood { calm, smirk, smile, fierce };
enum class Dress { jersey, coach, reporter };

// What people of the Three Kingdoms wear on their heads; the last ones are hairdresses of ladies.
enum class Hat {
    none,
    helmet,
    plume, // a helmet with a red tassel
    wings,
    lion,
    crown,    // a small one, around the topknot
    pheasant, // the same with two long feathers
    beads,    // a ruler's, with strings of jade
    scholar,
    official,
    turban,
    wrap,
    quills, // the same with feathers at the side
    horns,
    feathers,
    loops,
    cloud,
    knot
};
enum class Mark { none, patch, scars, petal }; // the last is painted on a lady's brow

struct Person {
    Colour skin, hairColour, eyes;
    Colour beardColour; // and that of his brows: some bleach their hair
    Hair hair = Hair::buzz;
    Beard beard = Beard::none;
    Mood mood = Mood::calm;
    Dress dress = Dress::jersey; // on busts
    bool headband = false;
    double jaw = 0, chin = 0, brow = 0, nose = 0, lips = 0, eyeSize = 0, bulk = 0; // from dice, each -1 to 1
    bool woman = false;
    Hat hat = Hat::none;
    Mark mark = Mark::none;
    double turn = 1;     // which way the face looks: -1 or 1
    Colour main, second; // of the club's jersey
    bool fur = false;    // white, along its hems: at Christmas
    std::string number;
};

// From the wish's "seed"; what the list says itself ("hair": "afro", "skin": 5, "main": "red") overrules it.
Person person(const Wish& wish);

Colour numberColour(const Person& person); // one that can be read on the jersey
Look hairLook(const Colour& colour);

// The head alone, its face's middle at 0, 0, from about -55 to 60 in height.
void drawHead(Canvas& canvas, const Person& person);
void drawWholeHead(Canvas& canvas, const Person& person); // with the hair that hangs behind it
void drawHairBehind(Canvas& canvas, const Person& person);
void drawHeadFromBehind(Canvas& canvas, const Person& person);
void drawHeadFromSide(Canvas& canvas, const Person& person); // he looks to the right, and a little towards us
void drawHeadFromBehindLeft(Canvas& canvas, const Person& person); // away from us, to the right
void drawBust(Canvas& canvas, const Person& person);               // with shoulders and jersey, down to 84

// What he wears on his head. Ribbons and feathers hang behind it, so they come first.
void drawBehindHat(Canvas& canvas, const Person& person);
void drawHat(Canvas& canvas, const Person& person, bool fromBehind = false);

// Feet at 0, 0; 400 tall. The pose is one of "stand", "hold", "dribble", "shoot", "dunk" and others.
void drawFigure(Canvas& canvas, const Person& person, std::string_view pose, bool fromBehind = false);
