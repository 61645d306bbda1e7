// What the tables `guide` and `story` say, row by row: who speaks, what he says and what follows.
#pragma once

#include <string>
#include <vector>

#include "core/value.h"
#include "tutorial/guide_script.h"

// The last two digits of a row's type are its kind; above 100 its speaker stands on the right.
//   1  a chat; then the script is run
//   2  a chat; then the next row follows
//   3  as 1 with the user's first player shown, as 2 when there is no script
//   4  the same with what the section gives him
//   5  as 1, with an animation in place of the chat
//   6  the script at once
struct GuideRow {
    int type = 0;
    std::string speaker, portrait, text;
    GuideScript script;

    int kind() const { return type % 100; }
    bool fromRight() const { return type > 100; }
};

struct GuideRows {
    std::vector<GuideRow> rows = {}; // of a section or a story
    int steps = 0;                   // up to which isScript() says that there is one

    const GuideRow* at(int place) const; // counted from 1; none beyond the last
};

const GuideRows& guideRows(int section);
const GuideRows& storyRows(const Value& story);
