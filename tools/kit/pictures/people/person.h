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
    long_
};
enum class Beard { none, stubble, moustache, goatee, strap, full };
enum class Mood { calm, smirk, smile, fierce };
enum class Dress { jersey, coach, reporter };

struct Person {
    Colour skin, hairColour, eyes;
    Colour beardColour; // and that of his brows: some bleach their hair
    Hair hair = Hair::buzz;
    Beard beard = Beard::none;
    Mood mood = Mood::calm;
    Dress dress = Dress::jersey; // on busts
    bool headband = false;
    double jaw = 0, chin = 0, brow = 0, nose = 0, lips = 0, eyeSize = 0, bulk = 0; // each -1 to 1
    double turn = 1;     // which way the face looks: -1 or 1
    Colour main, second; // of the club's jersey
    bool fur = false;    // white, along its hems: at Christmas
    std::string number;
};

// From the wish's "seed"; what the list says itself ("hair": "afro", "skin": 5, "main": "red") overrules it.
Person person(const Wish& wish);

Colour numberColour(const Person& person); // one that can be read on the jersey

// The head alone, its face's middle at 0, 0, from about -55 to 60 in height.
void drawHead(Canvas& canvas, const Person& person);
void drawWholeHead(Canvas& canvas, const Person& person); // with the hair that hangs behind it
void drawHeadFromBehind(Canvas& canvas, const Person& person);
void drawHeadFromSide(Canvas& canvas, const Person& person); // he looks to the right, and a little towards us
void drawHeadFromBehindLeft(Canvas& canvas, const Person& person); // away from us, to the right
void drawBust(Canvas& canvas, const Person& person);               // with shoulders and jersey, down to 84

// Feet at 0, 0; 400 tall. The pose is one of "stand", "hold", "dribble", "shoot", "dunk" and others.
void drawFigure(Canvas& canvas, const Person& person, std::string_view pose, bool fromBehind = false);
