#include "lists.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <stdexcept>

#include <fnmatch.h>

#include "core/files.h"
#include "core/json.h"
#include "core/text.h"

namespace {

std::vector<std::string> choices(std::string_view braces)
{
    std::vector<std::string> all;
    if (const std::size_t dots = braces.find(".."); dots != braces.npos) {
        const std::string first(braces.substr(0, dots)), end(braces.substr(dots + 2));
        if (first.empty() || end.empty()
            || (first + end).find_first_not_of("0123456789") != std::string::npos)
            throw std::runtime_error("{" + std::string(braces) + "} is no range of numbers");
        const int last = std::stoi(end);
        for (int n = std::stoi(first); n <= last; ++n) {
            std::string number = std::to_string(n);
            // {001..230} keeps its zeros.
            if (first.starts_with('0') && number.size() < first.size())
                number.insert(0, first.size() - number.size(), '0');
            all.push_back(std::move(number));
        }
        return all;
    }
    for (const std::string_view word : text::split(braces, ","))
        all.emplace_back(word);
    return all;
}

Value filledIn(const Value& wanted, std::string_view mark, std::string_view word)
{
    return json::parse(text::replace(json::write(wanted), mark, word)).value.value_or(Value());
}

void takeOwnWords(const Value& wanted, std::size_t number, std::size_t count)
{
    for (std::size_t n = 1; n <= wanted.size(); ++n) {
        const Value value = wanted.at(n);
        takeOwnWords(value, number, count);
        if (value.kind() != Value::Kind::text)
            continue;
        const std::string own = lists::ownWords(value.text(), number, count);
        if (wanted.kind() == Value::Kind::list)
            wanted.setAt(n, own);
        else
            wanted.set(wanted.keyAt(n), own);
    }
}

void fillIn(const Value& entry, const Value& more)
{
    // A size is meant for the kind of drawing that it was given with.
    if (more.has("draw") && more["draw"] != entry["draw"])
        entry.set("size", Value());
    for (const auto& [key, value] : more.fields())
        entry.set(key, value);
}

// A record is what is wanted; a list of two numbers just gives the size.
Value asRecord(const Value& wanted)
{
    return wanted.kind() == Value::Kind::list ? Value{{"size", wanted}} : wanted;
}

std::vector<std::string> wordsOf(std::string_view name)
{
    std::vector<std::string> words(1);
    for (const char c : name.substr(0, name.rfind('.')))
        if (std::isalnum(static_cast<unsigned char>(c)))
            words.back() += c;
        else
            words.emplace_back();
    return words;
}

}

namespace lists {

Value read(const std::string& file)
{
    const auto content = files::readExact(file);
    if (!content)
        throw std::runtime_error("cannot read " + file);
    const json::Parsed parsed = json::parse(*content);
    if (!parsed.value)
        throw std::runtime_error(file + ": " + parsed.error);
    return *parsed.value;
}

std::vector<Entry> expand(std::string_view pattern, const Value& wanted)
{
    std::vector<Entry> entries{{std::string(pattern), wanted, ""}};
    for (int mark = 1; entries.front().name.find('{') != std::string::npos; ++mark) {
        std::vector<Entry> wider;
        for (const Entry& entry : entries) {
            const std::size_t open = entry.name.find('{'), close = entry.name.find('}', open);
            if (close == std::string::npos)
                throw std::runtime_error("a name with an open brace: " + std::string(pattern));
            for (const std::string& word :
                choices(std::string_view(entry.name).substr(open + 1, close - open - 1)))
                wider.push_back({entry.name.substr(0, open) + word + entry.name.substr(close + 1),
                    filledIn(entry.wanted, "$" + std::to_string(mark), word), ""});
        }
        entries = std::move(wider);
    }
    for (std::size_t n = 0; entries.size() > 1 && n < entries.size(); ++n)
        takeOwnWords(entries[n].wanted, n + 1, entries.size());
    return entries;
}

std::string ownWords(std::string_view text, std::size_t number, std::size_t count)
{
    std::string own;
    while (true) {
        const std::size_t open = text.find('{'), close = text.find('}', open);
        own += text.substr(0, close == text.npos ? close : open);
        if (close == text.npos)
            return own;
        const std::string_view braces = text.substr(open + 1, close - open - 1);
        const std::vector<std::string> all = choices(braces);
        if (all.size() != count)
            throw std::runtime_error("{" + std::string(braces) + "} holds " + std::to_string(all.size())
                + " for a family of " + std::to_string(count));
        own += all[number - 1];
        text.remove_prefix(close + 1);
    }
}

std::vector<Entry> entries(const std::string& file, const Value& families)
{
    std::vector<Entry> all;
    const auto add = [&](std::string_view pattern, const Value& wanted, std::string_view sheet) {
        try {
            for (Entry& entry : expand(pattern, asRecord(wanted))) {
                entry.wanted = complete(entry, families);
                entry.sheet = sheet;
                all.push_back(std::move(entry));
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(file + ": \"" + std::string(pattern) + "\": " + error.what());
        }
    };
    for (const auto& [pattern, wanted] : read(file).fields())
        if (pattern.ends_with(".plist"))
            for (const auto& [framePattern, frame] : wanted.fields())
                add(framePattern, frame, pattern);
        else if (pattern != "about" && pattern != "generals")
            add(pattern, wanted, "");
    return all;
}

std::vector<std::string> filesIn(const std::string& folder)
{
    std::vector<std::string> found;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == ".json")
            found.push_back(file.path());
    std::ranges::sort(found);
    return found;
}

Value complete(const Entry& entry, const Value& families)
{
    const Value whole = Value::record();
    for (const auto& [pattern, family] : families["names"].fields())
        if (fnmatch(std::string(pattern).c_str(), entry.name.c_str(), 0) == 0)
            fillIn(whole, family);
    for (const std::string& word : wordsOf(entry.name))
        fillIn(whole, families["words"][word]);
    if (entry.wanted.has("general"))
        fillIn(whole, looksOf(entry.wanted["general"].text(), families));
    fillIn(whole, entry.wanted);
    return whole;
}

Value readFamilies(const std::string& assets)
{
    const Value families = read(assets + "/pictures/style/families.json");
    families.set("generals", read(assets + "/pictures/campaign.json")["generals"]);
    return families;
}

Value looksOf(std::string_view general, const Value& families)
{
    const std::string_view number = general.substr(std::min(general.find_first_not_of('0'), general.size()));
    const Value generals = families["generals"];
    if (!generals.has(number))
        throw std::runtime_error("there is no general \"" + std::string(general) + '"');
    const Value looks{{"seed", number}};
    fillIn(looks, generals["all"]);
    fillIn(looks, generals[number]);
    return looks;
}

}
