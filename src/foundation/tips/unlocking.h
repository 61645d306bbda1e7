// What the user's level opens, of what this edition has.
#pragma once

#include <string_view>

namespace Global_Config {

// Whether the user's level is high enough for a mode, which is given by its id in the table `unlock`. If not,
// a toast tells him which level he needs, in the mode's own words or in general ones.
bool isModeUnLock(int id, bool showToast = true, bool generalText = false);

// Whether this edition has that part of the game. Where it hasn't, its building is mere scenery.
bool isOffered(int id);
// Whether a text names one that this edition hasn't. Such a line is left out.
bool namesMissing(std::string_view text);

}
