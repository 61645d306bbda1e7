/*
 * Turns the text of an atlas into a map from region names to their places in images, and keeps
 * what was read for later calls. The parser goes line by line and remembers two things, the image
 * of the current page and the region that indented lines belong to; an empty line resets both.
 * Loading goes through a cache, except for the one file name that is read afresh each time.
 */
#include "engine/pictures/atlas.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "core/log.h"
#include "core/text.h"
#include "engine/pictures/file_cache.h"

namespace {

constexpr std::string_view rewrittenAtlas = "tmp.atlas";
constexpr std::array<std::string_view, 4> pageFields{"size", "format", "filter", "repeat"};

// "12, 34" or "12,34"; what can't be read is 0.
Vec2 pair(std::string_view value)
{
    // from_chars takes no leading blanks, hence the trim, and leaves the result at 0 when it finds
    // no number.
    const auto number = [](std::string_view part) {
        part = text::trim(part);
        double result = 0;
        std::from_chars(part.data(), part.data() + part.size(), result);
        return result;
    };
    // Without a comma the second part is empty: "12" gives 12 and 0. The limits keep substr from
    // starting behind the end, which would throw.
    const std::size_t comma = std::min(value.find(','), value.size());
    return {number(value.substr(0, comma)), number(value.substr(std::min(comma + 1, value.size())))};
}

Size sizeOf(std::string_view value)
{
    const Vec2 size = pair(value);
    return {size.x, size.y};
}

// The colon is required, so a region may be called plain "size".
bool isPageField(std::string_view line)
{
    const std::string_view field = text::trim(line.substr(0, line.find(':')));
    return line.find(':') != line.npos && std::ranges::find(pageFields, field) != pageFields.end();
}

void readField(AtlasRegion& region, std::string_view line)
{
    const std::size_t colon = std::min(line.find(':'), line.size());
    const std::string_view field = text::trim(line.substr(0, colon));
    const std::string_view value = text::trim(line.substr(std::min(colon + 1, line.size())));
    if (field == "rotate")
        region.rotated = value == "true";
    else if (field == "xy")
        region.corner = pair(value);
    else if (field == "size")
        region.size = region.original = sizeOf(value);
    else if (field == "orig")
        region.original = sizeOf(value);
    else if (field == "offset")
        region.offset = pair(value);
}

std::shared_ptr<const Atlas> readAtlas(std::string_view file)
{
    if (const std::optional<std::string> content = files::read(file))
        return std::make_shared<Atlas>(atlases::parse(*content));
    logging::write("there is no atlas " + std::string(file));
    return nullptr;
}

}

namespace atlases {

// The order of the tests matters: an empty line ends the page, the first line after it names the
// image, and only then does indentation tell fields from region names.
Atlas parse(std::string_view whole)
{
    Atlas atlas;
    AtlasRegion repeated; // takes the fields of regions whose name is taken already
    AtlasRegion* region = nullptr;
    std::string image; // empty between pages
    for (std::string_view line : text::split(whole, "\n")) {
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        if (text::trim(line).empty()) {
            image.clear();
            region = nullptr;
        } else if (image.empty()) {
            image = line;
        } else if (line.front() == ' ' || line.front() == '\t') {
            // Indented lines ahead of the page's first region belong to nothing and are skipped.
            if (region)
                readField(*region, line);
        } else if (region || !isPageField(line)) {
            // Page fields count only until the first region; after that any line that isn't
            // indented is a name. The pointer into the map stays good, as a std::map doesn't move
            // its entries when others are added.
            const auto [place, isFirst] = atlas.try_emplace(std::string(line));
            region = isFirst ? &place->second : &repeated;
            region->image = image;
        }
    }
    return atlas;
}

std::shared_ptr<const Atlas> load(std::string_view file)
{
    static FileCache<Atlas>& cache = *new FileCache<Atlas>(readAtlas);
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is compared.
    const bool isRewritten = file.substr(file.rfind('/') + 1) == rewrittenAtlas;
    return isRewritten ? readAtlas(file) : cache.load(file);
}

}
