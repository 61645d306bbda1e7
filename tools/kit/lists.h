// The plain lists of the kit: names in families, and what the families have in common.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace lists {

struct Entry {
    std::string name;
    Value wanted;
    std::string sheet; // the ".plist" that it goes into, "" for a file of its own
};

Value read(const std::string& file); // an error names the file and the place in it

// "Logo-{1..30}.png" and "Button-{Blue,Red}-{Normal,Press}.png" stand for all their names; "$1" and "$2" in
// the values for what stands in the first and second braces. Braces in a value go along with the names, as
// ownWords() has it.
std::vector<Entry> expand(std::string_view pattern, const Value& wanted);

// "第{一,二,三}节" is "第二节" for the second of three. Throws when there are more or fewer of them.
std::string ownWords(std::string_view text, std::size_t number, std::size_t count);

// All that a file lists, in its order and complete. An error names the file and the entry.
std::vector<Entry> entries(const std::string& file, const Value& families);
std::vector<std::string> filesIn(const std::string& folder); // its lists, in the order of their names

// Fills in what an entry leaves out: first from the families whose name pattern fits ("Button-*"; later ones
// win), then from the words in its name ("Blue", "Press"), then what everybody knows of its "general".
Value complete(const Entry& entry, const Value& families);
Value readFamilies(const std::string& assets); // for entries() and complete()

// How a general of the Three Kingdoms looks, by his number ("7" or "007") in the families' "generals".
Value looksOf(std::string_view general, const Value& families);

}
