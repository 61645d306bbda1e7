/*
 * Reads sheets, property lists that name an image and the areas of its frames, and answers which
 * Picture a frame name stands for. load() parses a list into a Sheet and copies its frames into
 * one index over all sheets, which frame() searches. Where two sheets share a frame name, the one
 * loaded later wins. The loaded sheets are the source and the index is derived from them, so
 * whatever changes the first must bring the second up to date.
 */
#include "engine/pictures/sheets.h"

#include <charconv>
#include <cmath>
#include <map>
#include <stdexcept>
#include <utility>

#include <pugixml.hpp>

#include "core/files.h"
#include "core/log.h"

namespace {

constexpr std::size_t largestList = 16 << 20; // bytes

struct Sheet {
    std::string file; // resolved
    std::vector<std::pair<std::string, Picture>> frames;
};

struct State {
    State()
    {
        // Both go together, or frame() would still answer from sheets that no longer count as
        // loaded. The hook stays.
        files::onForget([this] {
            loaded.clear();
            frames.clear();
        });
    }

    void index(const Sheet& sheet)
    {
        for (const auto& [name, picture] : sheet.frames)
            frames.insert_or_assign(name, picture);
    }

    std::vector<Sheet> loaded; // in order of loading
    std::map<std::string, Picture, std::less<>> frames;
    std::function<bool(std::string_view)> sheetHook;
};

State& state()
{
    static State only;
    return only;
}

// The value of a key in a property list is the element right after it. A missing key gives the
// null node, whose text is empty and which has no children, so callers can chain calls without
// checking.
pugi::xml_node entry(pugi::xml_node dictionary, std::string_view name)
{
    for (const pugi::xml_node key : dictionary.children("key"))
        if (key.text().get() == name)
            return key.next_sibling();
    return {};
}

// Exactly so many numbers, parted by blanks.
std::optional<std::vector<double>> numbers(pugi::xml_node node, std::size_t count)
{
    // "0 0 64 32" with a count of 4 gives four numbers. With a count of 2 it gives none, as text
    // is left over; a blank after the last number counts as left over too.
    const std::string_view text = node.text().get();
    const char* at = text.data();
    const char* const end = at + text.size();
    std::vector<double> result;
    while (result.size() < count) {
        // from_chars doesn't skip blanks by itself.
        while (at != end && *at == ' ')
            ++at;
        double value = 0;
        // Fixed format stops before an exponent, so "1e3" is refused, but it still accepts "inf"
        // and "nan", which isfinite then turns away.
        const auto [rest, error] = std::from_chars(at, end, value, std::chars_format::fixed);
        if (error != std::errc() || !std::isfinite(value))
            return std::nullopt;
        result.push_back(value);
        at = rest;
    }
    return at == end ? std::optional(result) : std::nullopt;
}

// The part of the texture that a frame shows, upright or turned.
Rect areaIn(pugi::xml_node frame, Size whole)
{
    const auto stored = numbers(entry(frame, "area"), 4);
    if (!stored)
        throw std::runtime_error("needs an area of 4 numbers");
    const Rect area{{(*stored)[0], (*stored)[1]}, {(*stored)[2], (*stored)[3]}};
    // In a picture 256 wide, an area from 200 with width 64 is refused, as it would end at 264.
    // Negative sizes need their own test, since they could pass the ones for the far edges.
    const bool isInside = area.left() >= 0 && area.bottom() >= 0 && area.size.width >= 0
        && area.size.height >= 0 && area.right() <= whole.width && area.top() <= whole.height;
    if (!isInside)
        throw std::runtime_error("has an area outside the picture");
    return area;
}

// What is wrong with it is thrown.
Picture readFrame(pugi::xml_node dictionary, const TexturePtr& texture, const std::string& name)
{
    const Rect area = areaIn(dictionary, texture->size());
    // A property list writes this value as an empty element, so its name is compared, not its
    // text. Without the key the frame is upright.
    const bool rotated = entry(dictionary, "rotated").name() == std::string_view("true");
    Picture frame{texture, area, rotated, {}, area.size, name};
    // The area is as stored, the original size as seen: a turned frame stored 30 wide and 50 high
    // is laid out 50 wide and 30 high. A size entry below replaces this and is taken as it stands,
    // without swapping.
    if (rotated)
        std::swap(frame.original.width, frame.original.height);
    if (const pugi::xml_node trim = entry(dictionary, "trim")) {
        const auto offset = numbers(trim, 2);
        if (!offset)
            throw std::runtime_error("has a trim that is not 2 numbers");
        frame.trim = {(*offset)[0], (*offset)[1]};
    }
    if (const pugi::xml_node size = entry(dictionary, "size")) {
        const auto original = numbers(size, 2);
        if (!original || (*original)[0] <= 0 || (*original)[1] <= 0)
            throw std::runtime_error("has a size that is not 2 numbers above 0");
        frame.original = {(*original)[0], (*original)[1]};
    }
    return frame;
}

// A damaged frame costs only itself; what is wrong with the whole sheet is thrown.
Sheet readSheet(std::string_view plist, const std::string& file)
{
    const std::optional<std::string> bytes = files::read(file);
    if (!bytes || bytes->size() > largestList)
        throw std::runtime_error(bytes ? "is too large" : "can't be read");
    pugi::xml_document document;
    if (const auto result = document.load_buffer(bytes->data(), bytes->size()); !result)
        throw std::runtime_error(
            "is damaged at byte " + std::to_string(result.offset) + ": " + result.description());
    const pugi::xml_node dictionary = document.child("plist").child("dict");
    // Points into the document, which has to outlive its use.
    const std::string_view picture = entry(dictionary, "picture").text().get();
    const TexturePtr texture = textures::loadBeside(plist, picture);
    if (!texture)
        throw std::runtime_error("has no picture \"" + std::string(picture) + "\"");
    Sheet sheet{file, {}};
    for (const pugi::xml_node key : entry(dictionary, "frames").children("key")) {
        const std::string name = key.text().get();
        // Caught for each frame, so the others are still read. The thrown texts are written to
        // follow the name, as in "frame coin needs an area of 4 numbers".
        try {
            sheet.frames.emplace_back(name, readFrame(key.next_sibling(), texture, name));
        } catch (const std::runtime_error& error) {
            logging::write("sheet " + file + ": frame " + name + " " + error.what());
        }
    }
    return sheet;
}

auto findSheet(std::string_view plist)
{
    // Sheets are compared by resolved path, so different spellings that resolve to one file find
    // the same sheet. When nothing resolves, the name is compared as given.
    const std::string file = files::fullPath(plist).value_or(std::string(plist));
    auto sheet = state().loaded.begin();
    while (sheet != state().loaded.end() && sheet->file != file)
        ++sheet;
    return sheet;
}

}

namespace sheets {

bool load(std::string_view plist)
{
    // The hook is asked before anything else, so it can also refuse a sheet that is already
    // loaded; that one stays loaded nevertheless.
    if (state().sheetHook && !state().sheetHook(plist))
        return false;
    if (findSheet(plist) != state().loaded.end())
        return true;
    const std::optional<std::string> file = files::fullPath(plist);
    if (!file) {
        logging::write("there is no sheet " + std::string(plist));
        return false;
    }
    try {
        // Added only once it has been read completely: a sheet that throws leaves neither the list
        // nor the index changed.
        state().loaded.push_back(readSheet(plist, *file));
    } catch (const std::runtime_error& error) {
        logging::write("sheet " + *file + " " + error.what());
        return false;
    }
    state().index(state().loaded.back());
    return true;
}

void remove(std::string_view plist)
{
    const auto sheet = findSheet(plist);
    if (sheet == state().loaded.end())
        return;
    state().loaded.erase(sheet);
    // Built anew instead of erasing the sheet's names: if two sheets have a frame "coin" and the
    // later one goes, the earlier one's must show again. Going in order of loading keeps the rule
    // that the later wins.
    state().frames.clear();
    for (const Sheet& other : state().loaded)
        state().index(other);
}

std::vector<std::string> frames(std::string_view plist)
{
    std::vector<std::string> names;
    if (const auto sheet = findSheet(plist); sheet != state().loaded.end())
        for (const auto& [name, picture] : sheet->frames)
            names.push_back(name);
    return names;
}

std::optional<Picture> frame(std::string_view name)
{
    const auto found = state().frames.find(name);
    // The caller gets a copy, which stays valid when the index is cleared or built anew.
    return found == state().frames.end() ? std::nullopt : std::optional(found->second);
}

void setHook(std::function<bool(std::string_view plist)> hook)
{
    state().sheetHook = std::move(hook);
}

}
