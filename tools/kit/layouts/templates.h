// Names for things that layouts show again and again: a button in its colour, a row of a list, a whole popup.
//
//   define popup close=Button_Close : panel 720x480 picture=Panel-Popup.png
//     heading "$caption" top
//     closeButton $close free top right
//     column slot fill pad=20
//
//   popup Panel_Mail "邮件" 640x400
//     text "还没有邮件"
//
// What stands before the colon are parameters, with a default or without; $name and $caption are always
// there. Where it is used, further words go to the first line, and children into the slot, or else into the
// first line.
//
//   tab Tab_{Mail,Gift} "{邮件,礼物}" tag=$1
//
// Braces in a name stand for a widget each. Those in other words of the line, and below it, go along with the
// names, and $1 is what stands in the name. A definition that says $names gets the whole family at once.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "outline.h"

class Templates {
public:
    // Turns a line's words, all but the first, into key=value pairs: the name into "name", and so on.
    using Reader = std::function<std::vector<outline::Word>(const std::vector<outline::Word>& words)>;
    // What stands below a `plain` line uses names of its own, and no definitions.
    explicit Templates(Reader words, std::set<std::string, std::less<>> plain = {})
        : read(std::move(words))
        , plainKinds(std::move(plain))
    {
    }

    void define(const outline::Line& line); // a later definition of the same name wins

    std::vector<std::string_view> names() const;

    // Without defined names and families: every line's first word is a kind, the others are pairs.
    std::vector<outline::Line> expand(const std::vector<outline::Line>& lines) const;

private:
    struct Definition {
        std::vector<outline::Word> parameters; // key: the name; text: the default
        outline::Line body;
    };
    using Values = std::map<std::string, std::string, std::less<>>;

    outline::Line complete(outline::Line line, int depth) const;
    outline::Line filledIn(
        const Definition& definition, const Values& values, const outline::Place& use) const;
    // `marks` is how many braces stand around these lines.
    std::vector<outline::Line> eachOfFamilies(const std::vector<outline::Line>& lines, int marks) const;

    Reader read;
    std::set<std::string, std::less<>> plainKinds;
    std::map<std::string, Definition, std::less<>> all;
};
