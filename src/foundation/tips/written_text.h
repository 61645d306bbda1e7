// What users write for others to read, as names and messages, is cleaned first: forbidden words go, and so do
// characters that the game's font can't show and whatever is too long. The user reads what had to go.
#pragma once

#include <string_view>

#include "engine/widgets/edit_box.h"

struct WritingRules {
    int limit; // Chinese characters; nine letters are as wide as seven of them, ten are a hair too wide
    std::string_view forbiddenWord, tooLong, strangeSign; // what he reads; nothing for an empty text
    bool keepsBlanks = true;
    bool tellsOfEachCharacter = false; // of each one beyond the limit, not only of the first
};

enum class Cleaned { nothing, forbiddenWord, tooLong, strangeSign }; // the last of them that was found

// Puts what is left into the box. A box with nothing but blanks stays as it is when these have to go.
Cleaned cleanWriting(EditBox& box, const WritingRules& rules);
