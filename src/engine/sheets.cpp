/*
 * Reads sheets and finds pictures by name, among their frames first and then among the files.
 * Loading parses a property list into a sheet, copies its frames into an index by name and appends
 * the sheet to a list in order of loading. Lookups use the index alone, so it has to be brought up
 * to date whenever that list changes. Hooks can refuse a sheet or name a substitute for a missing
 * picture.
 */
#include <charconv>
#include <cmath>
#include <map>
#include <utility>

#include <pugixml.hpp>

#include "core/files.h"
#include "core/log.h"
#include "engine/texture.h"

namespace {

// 16 MiB; a list of exactly that size still passes.
constexpr std::size_t largestList = 16 << 20;

struct Sheet {
    std::string file; // resolved
    std::vector<std::pair<std::string, Picture>> frames;
};

struct State {
    State()
    {
        // Both go together, or the index would still offer frames of sheets that no longer count
        // as loaded.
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
    // The copy that wins for each name; the sheets keep their own, from which this can be made
    // again.
    std::map<std::string, Picture, std::less<>> frames;
    std::function<bool(std::string_view)> sheetHook;
    std::function<std::string(std::string_view)> substituteHook;
};

State& state()
{
    static State only;
    return only;
}

// In a property list the value is the element right after its key. A missing key gives an empty
// node, which pugixml lets callers read as empty text or search without a check. Of equal keys the
// first counts.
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
    const std::string_view text = node.text().get();
    const char* at = text.data();
    const char* const end = at + text.size();
    std::vector<double> result;
    while (result.size() < count) {
        // from_chars doesn't skip blanks itself. Blanks after the last number are left over and
        // make the text invalid, as a fifth number does where 4 are wanted.
        while (at != end && *at == ' ')
            ++at;
        double value = 0;
        const auto [rest, error] = std::from_chars(at, end, value, std::chars_format::fixed);
        // from_chars also accepts "inf" and "nan", which would slip through comparisons later on.
        if (error != std::errc() || !std::isfinite(value))
            return std::nullopt;
        result.push_back(value);
        at = rest;
    }
    return at == end ? std::optional(result) : std::nullopt;
}

// Says what is wrong with a frame, or nothing.
std::string readFrame(pugi::xml_node dictionary, Picture& frame)
{
    const Size whole = frame.texture->size();
    const auto area = numbers(entry(dictionary, "area"), 4);
    if (!area)
        return "needs an area of 4 numbers";
    frame.texels = {{(*area)[0], (*area)[1]}, {(*area)[2], (*area)[3]}};
    // Measured in the stored image before any turning: an area of "2 2 60 40" needs a picture of
    // at least 62 x 42.
    const bool isInside = frame.texels.left() >= 0 && frame.texels.bottom() >= 0
        && frame.texels.size.width >= 0 && frame.texels.size.height >= 0
        && frame.texels.right() <= whole.width && frame.texels.top() <= whole.height;
    if (!isInside)
        return "has an area outside the picture";
    frame.rotated = entry(dictionary, "rotated").name() == std::string_view("true");
    // The size of the upright picture, used unless "size" replaces it below: a turned area of 60 x
    // 40 gives 40 x 60.
    frame.original
        = frame.rotated ? Size{frame.texels.size.height, frame.texels.size.width} : frame.texels.size;
    if (const pugi::xml_node trim = entry(dictionary, "trim")) {
        const auto offset = numbers(trim, 2);
        if (!offset)
            return "has a trim that is not 2 numbers";
        frame.trim = {(*offset)[0], (*offset)[1]};
    }
    if (const pugi::xml_node size = entry(dictionary, "size")) {
        const auto original = numbers(size, 2);
        if (!original || (*original)[0] <= 0 || (*original)[1] <= 0)
            return "has a size that is not 2 numbers above 0";
        frame.original = {(*original)[0], (*original)[1]};
    }
    return "";
}

// Answers a complaint, or "" when all went well.
std::string readSheet(std::string_view plist, Sheet& sheet)
{
    const std::optional<std::string> bytes = files::read(sheet.file);
    if (!bytes || bytes->size() > largestList)
        return bytes ? "is too large" : "can't be read";
    pugi::xml_document document;
    if (const auto result = document.load_buffer(bytes->data(), bytes->size()); !result)
        return "is damaged at byte " + std::to_string(result.offset) + ": " + result.description();
    const pugi::xml_node dictionary = document.child("plist").child("dict");
    const std::string_view name = entry(dictionary, "picture").text().get();
    const TexturePtr texture = textures::loadBeside(plist, name);
    if (!texture)
        return "has no picture \"" + std::string(name) + "\"";
    for (const pugi::xml_node key : entry(dictionary, "frames").children("key")) {
        Picture frame{texture, {}, false, {}, {}, key.text().get()};
        // One bad frame is logged and left out; the rest of the sheet still loads.
        if (const std::string complaint = readFrame(key.next_sibling(), frame); !complaint.empty()) {
            logging::write("sheet " + sheet.file + ": frame " + frame.name + " " + complaint);
            continue;
        }
        sheet.frames.emplace_back(frame.name, std::move(frame));
    }
    return "";
}

auto findSheet(std::string_view plist)
{
    // Sheets are kept under their resolved path. If the file has gone, the name is compared as it
    // stands, so the resolved path still finds its sheet.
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
    // Asked before anything else, so even a sheet that is already loaded answers false when the
    // hook refuses it, though it stays loaded.
    if (state().sheetHook && !state().sheetHook(plist))
        return false;
    // Its place in the order stays the same, so loading it again doesn't bring its frames to the
    // front.
    if (findSheet(plist) != state().loaded.end())
        return true;
    const std::optional<std::string> file = files::fullPath(plist);
    if (!file) {
        logging::write("there is no sheet " + std::string(plist));
        return false;
    }
    Sheet sheet{*file, {}};
    if (const std::string complaint = readSheet(plist, sheet); !complaint.empty()) {
        logging::write("sheet " + *file + " " + complaint);
        return false;
    }
    // Has to come before the move, which empties the sheet.
    state().index(sheet);
    state().loaded.push_back(std::move(sheet));
    return true;
}

void remove(std::string_view plist)
{
    const auto sheet = findSheet(plist);
    if (sheet == state().loaded.end())
        return;
    state().loaded.erase(sheet);
    // Erasing names alone would lose frames that the sheet had hidden. If two sheets have coin.png
    // and the later one is removed, indexing the rest in order brings the earlier coin.png back.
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

void setHook(std::function<bool(std::string_view plist)> hook)
{
    state().sheetHook = std::move(hook);
}

}

namespace pictures {

std::optional<Picture> find(std::string_view name, From from)
{
    // A frame wins over a file of the same name unless only files are wanted.
    if (from != From::file)
        if (const auto frame = state().frames.find(name); frame != state().frames.end())
            return frame->second;
    if (from == From::frame || name.empty())
        return std::nullopt;
    const TexturePtr texture = textures::load(name);
    if (!texture)
        return std::nullopt;
    const Size size = texture->size();
    return Picture{texture, {{0, 0}, size}, false, {}, size, std::string(name)};
}

std::optional<Picture> orSubstitute(std::string_view name, From from)
{
    // Names of fewer than two characters count as no picture: nothing is logged and no substitute
    // is asked for.
    if (name.size() < 2)
        return std::nullopt;
    if (std::optional<Picture> found = find(name, from))
        return found;
    // A search that gets as far as the files is logged by textures::load; one among frames only
    // has to be logged here.
    if (from == From::frame)
        logging::write("no sheet has the frame " + std::string(name));
    const std::string other = state().substituteHook ? state().substituteHook(name) : "";
    // Calls find and not this function again, so a missing substitute isn't substituted in turn
    // and the search ends.
    return other.empty() ? std::nullopt : find(other);
}

void setSubstitute(std::function<std::string(std::string_view missing)> hook)
{
    state().substituteHook = std::move(hook);
}

}
