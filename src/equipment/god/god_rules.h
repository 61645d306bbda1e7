// How god equipment grows: strengthening uses up other god equipment, refining takes stones and further
// copies of the same piece. A piece is the record that the server tells of it.
#pragma once

#include <string_view>

#include "core/value.h"

namespace god_equipment {

inline constexpr std::size_t mostMaterials = 5; // for one strengthening

// --- strengthening
bool isStrongest(const Value& piece);
double getExp(const Value& piece);        // that it is worth as material
double totalExp(const Value& materials);  // of all of them
double getCost(const Value& materials);   // in gold
Value expToNextLevel(const Value& piece); // nothing where the table ends
double strengthBonus(const Value& piece); // that it adds to each of its attributes

// What so much experience makes of a piece that isn't the strongest yet. Experience that only just reaches
// the next level stays below it.
struct Growth {
    int levels = 0;
    double bonus = 0; // more than now
};
Growth growthBy(const Value& piece, double exp);

// --- refining
bool isMostRefined(const Value& piece);
double refinementShare(const Value& piece); // by which it raises all attributes, as 0.05 for 5 %
Value refiningStep(const Value& piece, std::string_view column); // of the next step
Value refiningStone(const Value& piece); // that the next step takes, or took the last one

// --- the user's pieces that can be used up for this one: nobody wears them
Value materialsFor(const Value& piece);                           // the least valuable first
Value plainMaterialsFor(const Value& piece, const Value& except); // that nobody will miss, fodder first
Value copiesOf(const Value& piece);                               // the least refined and strengthened first

bool isImproved(const Value& piece); // somebody has strengthened or refined it

Value asKeptNow(const Value& pieces); // a list of its own, of those that the user still has

}
