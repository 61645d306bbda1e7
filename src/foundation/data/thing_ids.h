// Everything that a user can own has an id in one common range of numbers, and the number tells what kind of
// thing it is.
#pragma once

#include "core/value.h"

namespace thing_ids {

struct Range {
    double first, last;

    // Ids come as numbers or as decimal text.
    bool holds(const Value& id) const
    {
        const double number = id.number();
        return number >= first && number <= last;
    }
};

inline constexpr Range currencies{1, 100}, players{100001, 199999}, buffs{200001, 299999},
    equipment{300001, 399999}, sacredPieces{600001, 699999};
// Fragments of equipment and training books are items.
inline constexpr Range items{400001, 499999}, equipmentPieces{407001, 408999}, trainingBooks{421000, 421999};
// All that has to do with generals; souls and fragments of strategists' skills are parts of it.
inline constexpr Range generals{500001, 599999}, souls{500001, 509999}, strategistFragments{510001, 519999};

}
