#include "outline.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <numeric>
#include <stdexcept>

#include "core/files.h"
#include "core/text.h"

namespace outline {

namespace {

std::string quotedText(std::string_view line, std::size_t& at, const Place& place)
{
    std::string text;
    for (++at; at < line.size() && line[at] != '"'; ++at) {
        if (line[at] != '\\') {
            text += line[at];
            continue;
        }
        if (++at == line.size())
            break;
        text += line[at] == 'n' ? '\n' : line[at];
    }
    if (at >= line.size())
        fail(place, "a text lacks its closing \"");
    ++at;
    return text;
}

bool isBlank(char c)
{
    return c == ' ' || c == '\t';
}

// A remark begins with # and a blank, so that colours need no quotes.
bool beginsRemark(std::string_view line, std::size_t at)
{
    return line[at] == '#' && (at + 1 == line.size() || isBlank(line[at + 1]));
}

std::vector<Word> wordsOf(std::string_view line, const Place& place)
{
    std::vector<Word> words;
    std::size_t at = 0;
    while (true) {
        while (at < line.size() && isBlank(line[at]))
            ++at;
        if (at == line.size() || beginsRemark(line, at))
            return words;
        Word word{.key = "", .text = "", .quoted = line[at] == '"', .place = place};
        if (!word.quoted) {
            const std::size_t first = at;
            while (at < line.size() && !isBlank(line[at]) && line[at] != '=' && line[at] != '"')
                ++at;
            word.text = line.substr(first, at - first);
            if (at < line.size() && line[at] == '=' && !word.text.empty()) {
                word.key = std::exchange(word.text, "");
                word.quoted = ++at < line.size() && line[at] == '"';
                const std::size_t value = at;
                while (!word.quoted && at < line.size() && !isBlank(line[at]))
                    ++at;
                word.text = line.substr(value, at - value);
            }
        }
        if (word.quoted)
            word.text = quotedText(line, at, place);
        if (at < line.size() && !isBlank(line[at]))
            fail(place, "expected a blank before \"" + std::string(line.substr(at)) + '"');
        words.push_back(std::move(word));
    }
}

// The lines below `indent`, from `next` on.
std::vector<Line> block(
    const std::vector<std::pair<int, std::vector<Word>>>& all, std::size_t& next, int indent)
{
    std::vector<Line> lines;
    while (next < all.size() && all[next].first >= indent) {
        const auto& [depth, words] = all[next];
        if (depth > indent)
            fail(words.front().place, "this line's indentation fits none above it");
        Line line{words, {}};
        ++next;
        if (next < all.size() && all[next].first > indent)
            line.children = block(all, next, all[next].first);
        lines.push_back(std::move(line));
    }
    return lines;
}

// How many letters must come, go or change to make the one of the other.
std::size_t distance(std::string_view a, std::string_view b)
{
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t y = 1; y <= a.size(); ++y) {
        std::size_t across = std::exchange(row[0], y);
        for (std::size_t x = 1; x <= b.size(); ++x)
            across = std::exchange(
                row[x], std::min({row[x] + 1, row[x - 1] + 1, across + (a[y - 1] == b[x - 1] ? 0 : 1)}));
    }
    return row.back();
}

}

std::string at(const Place& place)
{
    const std::string file = place.file ? *place.file : "", line = ':' + std::to_string(place.line);
    if (!place.use)
        return file + line + ": ";
    return at(*place.use) + '(' + std::filesystem::path(file).filename().string() + line + ") ";
}

void fail(const Place& place, const std::string& what)
{
    throw std::runtime_error(at(place) + what);
}

std::vector<Line> parse(std::string_view text, std::string_view file)
{
    const auto name = std::make_shared<const std::string>(file);
    std::vector<std::pair<int, std::vector<Word>>> all;
    int number = 0;
    for (std::string_view line : text::split(text, "\n")) {
        const Place place{name, ++number};
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        std::vector<Word> words = wordsOf(line, place);
        if (words.empty())
            continue;
        const std::size_t indent = line.find_first_not_of(' ');
        if (line[indent] == '\t')
            fail(place, "indent with blanks, not with tabs");
        all.emplace_back(static_cast<int>(indent), std::move(words));
    }
    std::size_t next = 0;
    return block(all, next, 0);
}

std::vector<Source> readFolder(const std::string& folder, std::string_view ending)
{
    std::vector<Source> sources;
    if (!std::filesystem::exists(folder))
        return sources;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file() && file.path().string().ends_with(ending))
            sources.push_back({file.path(), files::readExact(file.path()).value_or("")});
    std::ranges::sort(sources, {}, &Source::file);
    return sources;
}

std::string suggestion(std::string_view word, const std::vector<std::string_view>& names)
{
    std::size_t least = word.size() / 4 + 2; // more than that is another word
    std::string_view nearest;
    for (const std::string_view name : names)
        if (const std::size_t away = distance(word, name); away < least) {
            least = away;
            nearest = name;
        }
    return nearest.empty() ? "" : "; did you mean " + std::string(nearest) + '?';
}

std::string everyWord(const Line& line)
{
    std::string all;
    for (const Word& word : line.words)
        all += word.key + '=' + word.text + ' ';
    for (const Line& child : line.children)
        all += '\n' + everyWord(child);
    return all;
}

std::optional<double> asNumber(std::string_view text)
{
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

double number(const Word& word)
{
    return numbers(word, 1, "a number").front();
}

std::vector<double> numbers(const Word& word, std::size_t count, std::string_view expected)
{
    std::vector<double> result;
    for (const std::string_view part : text::split(word.text, ",")) {
        const std::optional<double> value = asNumber(part);
        if (!value)
            result.resize(count + 1); // not what was expected
        result.push_back(value.value_or(0));
    }
    if (result.size() != count)
        fail(word.place,
            (word.key.empty() ? "" : word.key + ": ") + "expected " + std::string(expected) + ", not \""
                + word.text + '"');
    return result;
}

std::vector<double> oneOrTwo(const Word& word)
{
    return numbers(word, word.text.find(',') == std::string::npos ? 1 : 2, "one or two numbers");
}

}
