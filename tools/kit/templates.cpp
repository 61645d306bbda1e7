/*
 * Rewrites parsed lines until only kinds without a definition are left. expand first unrolls
 * families, lines whose name has braces, into one line per name, and then completes each. complete
 * looks up the line's kind, fills the definition's body with the given values and the defaults,
 * moves the remaining words and the children into it, and starts again with the result, as that
 * may use a definition too. Definitions must therefore be added with define before expand is
 * called.
 */
#include "templates.h"

#include <algorithm>
#include <array>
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

// Looks in the texts of the whole tree, not in the keys, and for any occurrence: "$name" is also
// found in "$nameTag".
bool mentions(const Line& line, std::string_view mark)
{
    return std::ranges::any_of(line.words, [&](const Word& word) {
        return word.text.find(mark) != std::string::npos;
    }) || std::ranges::any_of(line.children, [&](const Line& child) { return mentions(child, mark); });
}

void replaceEverywhere(Line& line, std::string_view mark, std::string_view text)
{
    for (Word& word : line.words)
        word.text = text::replace(word.text, mark, text);
    for (Line& child : line.children)
        replaceEverywhere(child, mark, text);
}

// `marks` is how many braces stand around these lines.
std::vector<Line> eachOfFamilies(const std::vector<Line>& lines, int marks)
{
    std::vector<Line> result;
    for (const Line& line : lines) {
        // The first name= word or unquoted bare word with a brace makes the line a family. Braces
        // in quoted text or under other keys stay as they are.
        const auto family = std::ranges::find_if(line.words, [](const Word& word) {
            return (word.key == "name" || (word.key.empty() && !word.quoted))
                && word.text.find('{') != std::string::npos;
        });
        if (family == line.words.end()) {
            result.push_back(line);
            result.back().children = eachOfFamilies(line.children, marks);
            continue;
        }
        const auto braces = static_cast<int>(std::ranges::count(family->text, '{'));
        const Value own = Value::list(); // "$1", "$2": the list module puts in what stands for each brace
        for (int n = 1; n <= braces; ++n)
            own.push('$' + std::to_string(n));
        for (const lists::Entry& entry : lists::expand(family->text, Value{{"own", own}})) {
            Line one = line;
            // By position, because `family` points into the original line and not into the copy.
            one.words[static_cast<std::size_t>(family - line.words.begin())].text = entry.name;
            // From the highest down, because $1 put in first would spoil $10. The numbers go on
            // from the braces around: below a family with one brace, a child's own first brace is
            // $2.
            for (int n = braces; n > 0; --n)
                replaceEverywhere(one, '$' + std::to_string(marks + n), entry.wanted["own"].at(n).text());
            // Only now, with the outer marks already filled in, so that a child's braces may
            // contain them.
            one.children = eachOfFamilies(one.children, marks + braces);
            result.push_back(std::move(one));
        }
    }
    return result;
}

// The word "slot" behind the kind marks where the children go.
auto slotMark(Line& line)
{
    return std::find_if(line.words.begin() + 1, line.words.end(),
        [](const Word& word) { return word.text == "slot" && word.key.empty() && !word.quoted; });
}

// Depth first, and the first one found wins. The line itself is not looked at, so a slot is always
// below the top of the body. The pointer holds only as long as the children around it stay put.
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
    // A quoted ":" is text and doesn't end the parameters.
    const auto colon
        = std::ranges::find_if(line.words, [](const Word& word) { return word.text == ":" && !word.quoted; });
    if (line.words.size() < 2 || colon == line.words.end() || colon + 1 == line.words.end())
        fail(line.place(), "expected: define NAME parameter=default : WIDGET ...");
    // The body is the widget after the colon, with the lines below the define as its children.
    Definition definition{{}, {{colon + 1, line.words.end()}, line.children}};
    // A parameter without a default arrives as a bare word; its text becomes the key, with an
    // empty default.
    for (auto word = line.words.begin() + 2; word != colon; ++word)
        definition.parameters.push_back(word->key.empty() ? Word{word->text, "", true, word->place} : *word);
    // A later definition of the same name replaces the earlier one.
    all[line.words[1].text] = std::move(definition);
}

Line Templates::filledIn(const Definition& definition, const Values& values) const
{
    const std::function<Line(const Line&)> fill = [&](const Line& line) {
        Line filled;
        for (Word word : line.words) {
            // A word that is nothing but a parameter disappears when its value is empty: gap=$gap
            // goes entirely, rather than leaving an empty gap. An empty text written out in the
            // body stays.
            const bool alone
                = word.text.starts_with('$') && values.contains(std::string_view(word.text).substr(1));
            // Noted before the text is replaced. Quoting the result keeps a caption such as "slot"
            // or one with braces from being taken for a mark.
            const bool caption = word.text == "$caption";
            // The longest names first, so that $size does not spoil $sizeName.
            std::vector<const Values::value_type*> order;
            for (const auto& value : values)
                order.push_back(&value);
            std::ranges::stable_sort(
                order, std::greater<>(), [](const auto* value) { return value->first.size(); });
            for (const auto* value : order)
                word.text = text::replace(word.text, '$' + value->first, value->second);
            word.quoted |= caption;
            if (!alone || !word.text.empty())
                filled.words.push_back(std::move(word));
        }
        for (const Line& child : line.children)
            filled.children.push_back(fill(child));
        return filled;
    };
    Line line = fill(definition.body);
    // After the filling, so that a parameter may bring the braces. The top line is not unrolled,
    // since a use must stay a single line.
    line.children = eachOfFamilies(line.children, 0);
    return line;
}

Line Templates::complete(Line line, int depth) const
{
    if (depth > deepest)
        fail(line.place(), '"' + line.words.front().text + "\" is defined by itself");
    // Words left over below go into the body and pass through here again at the next level, so
    // `read` also meets its own output.
    std::vector<Word> words = read({line.words.begin() + 1, line.words.end()});
    const auto found = all.find(line.words.front().text);
    if (found == all.end()) {
        line.words.resize(1);
        line.words.insert(line.words.end(), words.begin(), words.end());
        // Below plain kinds the children are left as they are. Elsewhere they keep the depth, as
        // being inside a widget is not a further definition.
        if (!plainKinds.contains(line.words.front().text))
            for (Line& child : line.children)
                child = complete(std::move(child), depth);
        return line;
    }

    const Definition& definition = found->second;
    Values values;
    for (const Word& parameter : definition.parameters)
        values[parameter.key] = parameter.text;
    // These two work without being declared when the body mentions them. try_emplace leaves a
    // declared default alone.
    for (const std::string_view always : {"name", "caption"})
        if (mentions(definition.body, '$' + std::string(always)))
            values.try_emplace(std::string(always));
    std::vector<Word> others;
    // A word whose key is a parameter replaces its default; the others are handed on to the body
    // or its slot.
    for (const Word& word : words)
        if (const auto value = values.find(word.key); value != values.end())
            value->second = word.text;
        else
            others.push_back(word);

    Line body = filledIn(definition, values);
    body.words.front().place = line.place(); // errors name the line that uses the definition
    Line* const slot = findSlot(body);
    for (const Word& word : others)
        (slot && std::ranges::find(aboutChildren, word.key) != aboutChildren.end() ? *slot : body)
            .words.push_back(word);
    // Searched for again, since adding words may have moved them in memory. Were the mark to stay,
    // a later round could take this line for a slot again.
    if (slot)
        slot->words.erase(slotMark(*slot));
    auto& children = (slot ? *slot : body).children;
    children.insert(children.end(), line.children.begin(), line.children.end());
    // The children moved in are still unexpanded; they get their turn once the body's kind has no
    // definition.
    return complete(std::move(body), depth + 1);
}

std::vector<Line> Templates::expand(const std::vector<Line>& lines) const
{
    std::vector<Line> result = eachOfFamilies(lines, 0);
    for (Line& line : result)
        line = complete(std::move(line), 0);
    return result;
}
