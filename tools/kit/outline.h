// The form in which layouts, figures and sounds are written: one thing a line, what belongs to it indented
// below.
//
//   yellow Button_Sure "确定" 200x60 margin=10      # a remark
//
// A line holds words, quoted texts and key=value pairs. A text may hold \n, \" and \\.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace outline {

// Where something was written, for errors.
struct Place {
    std::shared_ptr<const std::string> file;
    int line = 0;
    std::shared_ptr<const Place> use = nullptr; // where the definition is used in which this stands
};
std::string at(const Place& place); // "Mail.ui:12: ", or "Mail.ui:12: (cells.ui:8) "
[[noreturn]] void fail(const Place& place, const std::string& what);

struct Word {
    std::string key; // "" for a word or text by itself
    std::string text;
    bool quoted = false;
    Place place;
};

struct Line {
    std::vector<Word> words; // at least one
    std::vector<Line> children;

    const Place& place() const { return words.front().place; }
};

std::vector<Line> parse(std::string_view text, std::string_view file);

// A file: its name, as errors give it, and its content.
struct Source {
    std::string file, text;
};
std::vector<Source> readFolder(const std::string& folder, std::string_view ending); // also the folders in it

// "; did you mean yellow?" for "yelow", nothing when none of the names looks like it.
std::string suggestion(std::string_view word, const std::vector<std::string_view>& names);

std::string everyWord(const Line& line); // with those below it: tells whether anything has changed
std::optional<double> asNumber(std::string_view text);
double number(const Word& word);
std::vector<double> numbers(const Word& word, std::size_t count, std::string_view expected); // "10,4"
std::vector<double> oneOrTwo(const Word& word);

}
