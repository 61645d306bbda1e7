/*
 * Turns lines that use defined names and braced families into plain lines: a kind, then key=value
 * pairs. expand() first multiplies the families, then sends each line through complete(). There
 * the reader makes pairs of the words, filledIn() copies the definition's body with the values put
 * in, and left-over words and children are hung onto the copy, which goes through complete() again
 * until its first word is no definition. Only define() changes what is stored, so it has to run
 * before expand() meets the name.
 */
#include "templates.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <optional>

#include "core/text.h"
#include "core/value.h"
#include "lists.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

constexpr int deepest = 20; // definitions within definitions; more of them go round in a circle

// Belongs to the widgets inside, and so to the slot when there is one.
constexpr std::array<std::string_view, 7> aboutChildren{
    "flow", "gap", "pad", "align", "columns", "inner", "direction"};

// "$name", but not "$names".
bool mentions(std::string_view text, std::string_view mark)
{
    // Only a letter prolongs a name, so "$name2" counts as "$name". After a letter the search goes
    // on: in "$names $name" the second one is found. `end` means nothing when the mark is absent,
    // hence the test for npos first.
    const std::size_t found = text.find(mark), end = found + mark.size();
    return found != text.npos
        && (end == text.size() || !std::isalpha(static_cast<unsigned char>(text[end]))
            || mentions(text.substr(end), mark));
}

bool mentions(const Line& line, std::string_view mark)
{
    return std::ranges::any_of(line.words, [&](const Word& word) { return mentions(word.text, mark); })
        || std::ranges::any_of(line.children, [&](const Line& child) { return mentions(child, mark); });
}

void replaceEverywhere(Line& line, std::string_view mark, std::string_view text)
{
    for (Word& word : line.words)
        word.text = text::replace(word.text, mark, text);
    for (Line& child : line.children)
        replaceEverywhere(child, mark, text);
}

// The name that stands for several.
auto familyIn(const Line& line)
{
    // Braces in a quoted caption or in the value of another key make no family. words.end() means
    // there is none.
    return std::ranges::find_if(line.words, [](const Word& word) {
        return (word.key == "name" || (word.key.empty() && !word.quoted))
            && word.text.find('{') != std::string::npos;
    });
}

// An error of the lists, which know no places, with that of the line.
template <class Step> auto withPlace(const outline::Place& place, Step step)
{
    try {
        return step();
    } catch (const std::runtime_error& error) {
        fail(place, error.what());
    }
}

// Families below have words of their own.
void takeOwnWords(Line& line, std::size_t number, std::size_t count)
{
    for (Word& word : line.words)
        word.text = withPlace(word.place, [&] { return lists::ownWords(word.text, number, count); });
    // A child with a family of its own is skipped with all below it; eachOfFamilies() deals out
    // its words when it gets there.
    for (Line& child : line.children)
        if (familyIn(child) == child.words.end())
            takeOwnWords(child, number, count);
}

void noteUse(Line& line, const std::shared_ptr<const outline::Place>& use)
{
    for (Word& word : line.words)
        word.place.use = use;
    for (Line& child : line.children)
        noteUse(child, use);
}

// The word "slot" behind the kind marks where the children go.
auto slotMark(Line& line)
{
    // Starts at the second word, so the line must not be empty.
    return std::find_if(line.words.begin() + 1, line.words.end(),
        [](const Word& word) { return word.text == "slot" && word.key.empty() && !word.quoted; });
}

// Depth first, and never `line` itself. The pointer leads into the tree and holds only while the
// `children` vectors above it stay unchanged.
Line* findSlot(Line& line)
{
    for (Line& child : line.children) {
        if (slotMark(child) != child.words.end())
            return &child;
        if (Line* const found = findSlot(child))
            return found;
    }
    return nullptr;
}

}

void Templates::define(const Line& line)
{
    const auto colon
        = std::ranges::find_if(line.words, [](const Word& word) { return word.text == ":" && !word.quoted; });
    // A body needs at least one word, since filledIn() and complete() take its first without
    // asking.
    if (line.words.size() < 2 || colon == line.words.end() || colon + 1 == line.words.end())
        fail(line.place(), "expected: define NAME parameter=default : WIDGET ...");
    Definition definition{{}, {{colon + 1, line.words.end()}, line.children}};
    // A bare parameter gets an empty default, which makes filledIn() drop a word that consists of
    // it alone.
    for (auto word = line.words.begin() + 2; word != colon; ++word)
        definition.parameters.push_back(word->key.empty() ? Word{word->text, "", true, word->place} : *word);
    all[line.words[1].text] = std::move(definition);
}

// Puts a copy of the line for each member where a family stood. Inner families count their marks
// on from the outer ones: below a name with one brace, the first brace of an inner name is $2.
std::vector<Line> Templates::eachOfFamilies(const std::vector<Line>& lines, int marks) const
{
    std::vector<Line> result;
    for (const Line& line : lines) {
        const auto family = familyIn(line);
        const auto definition = all.find(line.words.front().text);
        // Such a line keeps its braces. They reach the body as $names, and filledIn() expands them
        // there.
        const bool whole = definition != all.end() && mentions(definition->second.body, "$names");
        if (family == line.words.end() || whole) {
            result.push_back(line);
            result.back().children = eachOfFamilies(line.children, marks);
            continue;
        }
        const auto braces = static_cast<int>(std::ranges::count(family->text, '{'));
        const Value own = Value::list(); // "$1", "$2": the list module puts in what stands for each brace
        for (int n = 1; n <= braces; ++n)
            own.push('$' + std::to_string(n));
        const std::vector<lists::Entry> members = withPlace(family->place, [&] {
            return lists::expand(family->text, Value{{"own", own}});
        });
        for (std::size_t number = 1; number <= members.size(); ++number) {
            const lists::Entry& member = members[number - 1];
            Line one = line;
            // The name goes in first, or takeOwnWords() would meet the family's braces in it.
            one.words[static_cast<std::size_t>(family - line.words.begin())].text = member.name;
            takeOwnWords(one, number, members.size());
            // Downwards, because replacing "$1" first would also hit the start of "$10".
            for (int n = braces; n > 0; --n)
                replaceEverywhere(one, '$' + std::to_string(marks + n), member.wanted["own"].at(n).text());
            // By now the outer marks are filled in, so an inner name may contain them.
            one.children = eachOfFamilies(one.children, marks + braces);
            result.push_back(std::move(one));
        }
    }
    return result;
}

Line Templates::filledIn(const Definition& definition, const Values& values, const outline::Place& use) const
{
    const std::function<Line(const Line&)> fill = [&](const Line& line) {
        Line filled;
        for (Word word : line.words) {
            // True for a word such as $close or picture=$close, which is nothing but one value.
            // When that is empty the word is left out, so an unused parameter leaves no trace.
            const bool alone
                = word.text.starts_with('$') && values.contains(std::string_view(word.text).substr(1));
            const bool caption = word.text == "$caption";
            // The longest names first, so that $size does not spoil $sizeName.
            std::vector<const Values::value_type*> order;
            for (const auto& value : values)
                order.push_back(&value);
            std::ranges::stable_sort(
                order, std::greater<>(), [](const auto* value) { return value->first.size(); });
            for (const auto* value : order)
                word.text = text::replace(word.text, '$' + value->first, value->second);
            // Keeps the text a caption for the reader even if it looks like a size, an option or a
            // name.
            word.quoted |= caption;
            if (!alone || !word.text.empty())
                filled.words.push_back(std::move(word));
        }
        for (const Line& child : line.children)
            filled.children.push_back(fill(child));
        return filled;
    };
    Line line = fill(definition.body);
    noteUse(line, std::make_shared<const outline::Place>(use));
    // The first word stands for the use itself, so its errors point there and not into the
    // definition.
    line.words.front().place = use;
    // Only after filling in, since a value for $names brings braces along. Marks count from $1
    // again.
    line.children = eachOfFamilies(line.children, 0);
    return line;
}

Line Templates::complete(Line line, int depth) const
{
    // `depth` counts definitions entered, not nested lines: children of a plain line keep the
    // number, while a filled body, with the children put into it, gets one more.
    if (depth > deepest)
        fail(line.place(), '"' + line.words.front().text + "\" is defined by itself");
    std::vector<Word> words = read({line.words.begin() + 1, line.words.end()});
    const auto found = all.find(line.words.front().text);
    if (found == all.end()) {
        line.words.resize(1);
        line.words.insert(line.words.end(), words.begin(), words.end());
        if (!plainKinds.contains(line.words.front().text))
            for (Line& child : line.children)
                child = complete(std::move(child), depth);
        return line;
    }

    const Definition& definition = found->second;
    Values values;
    for (const Word& parameter : definition.parameters)
        values[parameter.key] = parameter.text;
    // These become values only if the body mentions them; otherwise they stay among `others`. A
    // parameter of that name keeps its default.
    for (const std::string_view always : {"name", "names", "caption"})
        if (mentions(definition.body, '$' + std::string(always)))
            values.try_emplace(std::string(always));
    if (values.contains("names"))
        for (Word& word : words)
            if (word.key == "name")
                word.key = "names";
    // In the popup example, "邮件" becomes $caption, while name=Panel_Mail and size=640x400 are
    // appended to the panel line. They stand behind its own 720x480, and LayoutWidget lets the
    // later word win.
    std::vector<Word> others;
    for (const Word& word : words)
        if (const auto value = values.find(word.key); value != values.end())
            value->second = word.text;
        else
            others.push_back(word);

    Line body = filledIn(definition, values, line.place());
    Line* const slot = findSlot(body);
    for (const Word& word : others)
        (slot && std::ranges::find(aboutChildren, word.key) != aboutChildren.end() ? *slot : body)
            .words.push_back(word);
    // Left in, the mark would reach the reader as a word of the widget.
    if (slot)
        slot->words.erase(slotMark(*slot));
    auto& children = (slot ? *slot : body).children;
    children.insert(children.end(), line.children.begin(), line.children.end());
    return complete(std::move(body), depth + 1);
}

std::vector<std::string_view> Templates::names() const
{
    // The views point to the keys of `all` and must not outlive this object.
    std::vector<std::string_view> names;
    for (const auto& [name, definition] : all)
        names.push_back(name);
    return names;
}

std::vector<Line> Templates::expand(const std::vector<Line>& lines) const
{
    // Families go first, so that each member is a use of its own, with its own name and caption.
    std::vector<Line> result = eachOfFamilies(lines, 0);
    for (Line& line : result)
        line = complete(std::move(line), 0);
    return result;
}
