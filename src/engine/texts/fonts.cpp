/*
 * Turns a font name into a FreeType face, measures characters with it, and draws glyphs onto
 * shared texture pages. A name goes through face(), which remembers the answer, to findFace() and
 * openFace(). glyph() looks in a cache first; failing that, rasterise() makes the coverage and
 * store() puts it where pageFor() finds room. Widths come from advance() alone, as parts of the
 * em, so they don't depend on the drawn size. All of this shares one `state` without locks, so
 * calls must not overlap on several threads.
 */
#include "engine/texts/fonts.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/text.h"

namespace {

constexpr std::string_view gameFont = "FZCuYuan.TTF";
constexpr int pageSide = 1024; // pixels
constexpr int pagesKept = 12;  // then a new set is begun; labels on stage keep the pages they show

// Sizes that round to the same quarter share one picture, that of whichever was asked for first:
// 24 and 24.1 pixels both give 96.
struct GlyphKey {
    const fonts::Face* face;
    char32_t character;
    int pixels, outline; // in quarters of a pixel
    fonts::Layer layer;
    bool operator==(const GlyphKey&) const = default;
};

struct GlyphHash {
    std::size_t operator()(const GlyphKey& key) const
    {
        std::size_t hash = std::hash<const void*>()(key.face);
        for (const std::size_t part : {std::size_t(key.character), std::size_t(key.pixels),
                 std::size_t(key.outline), std::size_t(key.layer)})
            hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
        return hash;
    }
};

// A page fills from the top in shelves of similar heights.
struct Page {
    TexturePtr texture;
    // The pen's place on the present shelf, that shelf's top, and the height of its tallest glyph
    // so far.
    int x = 0, shelf = 0, shelfHeight = 0;
};

struct Alias {
    std::string path;
    int face = 0;
    // Listed aliases go when files are forgotten; those from setAlias() stay.
    bool listed = false; // in fonts.json
};

struct Coverage { // 8-bit, rows from the top
    // `left` and `top` lead from the pen to the picture's left and upper edges, y up.
    int width = 0, height = 0, left = 0, top = 0;
    std::vector<std::uint8_t> pixels;
};

}

class fonts::Face {
public:
    FT_Face face = nullptr;
    std::string data; // FreeType reads from it as long as the face lives
    // This and the size are mutable because the face is handed round as const.
    mutable std::unordered_map<char32_t, double> advances;
    mutable double pixels = 0; // the size that is set now
};

namespace {

struct State {
    State()
    {
        // Faces stay, since labels hold them; what was missing is looked for again.
        files::onForget([this] {
            std::erase_if(aliases, [](const auto& alias) { return alias.second.listed; });
            aliasesRead = false;
            // Names may have fallen back to the game's font, so they are all resolved anew.
            byName.clear();
            std::erase_if(faces, [](const auto& face) { return !face.second; });
        });
    }

    FT_Library library = nullptr;
    std::map<std::string, Alias, std::less<>> aliases;
    bool aliasesRead = false;
    // Owns the faces. Their addresses must not change, since `byName`, the glyph keys and text
    // blocks hold them; null marks one that failed to open.
    std::map<std::string, std::unique_ptr<fonts::Face>, std::less<>> faces; // by file and face number
    std::map<std::string, const fonts::Face*, std::less<>> byName;
    std::unordered_map<GlyphKey, fonts::Glyph, GlyphHash> glyphs;
    std::vector<Page> pages;
} state;

void readAliases()
{
    if (state.aliasesRead)
        return;
    // Set before reading, so that a missing or broken list isn't tried again at every lookup, only
    // after files are forgotten.
    state.aliasesRead = true;
    const auto text = files::read("fonts.json");
    if (!text)
        return;
    const auto list = json::parse(*text);
    if (!list.value) {
        logging::write("fonts.json: " + list.error);
        return;
    }
    // try_emplace leaves a name alone that setAlias() has already given a meaning.
    for (const auto& [name, font] : list.value->fields())
        state.aliases.try_emplace(
            std::string(name), Alias{font["file"].text(), font["face"].integer(), true});
}

// With content the face is read from memory, without it from the installed file at `path`. A
// failure is stored as null too, so it is logged once and not retried until files are forgotten.
const fonts::Face* openFace(const std::string& path, int number, std::optional<std::string> content)
{
    const std::string key = path + "#" + std::to_string(number);
    if (const auto known = state.faces.find(key); known != state.faces.end())
        return known->second.get();
    if (!state.library && FT_Init_FreeType(&state.library) != 0)
        return nullptr;
    auto made = std::make_unique<fonts::Face>();
    // The bytes must be in their final place before FreeType gets the pointer; `made` is on the
    // heap, so moving its owner later doesn't move them.
    made->data = content.value_or("");
    const auto* const bytes = reinterpret_cast<const FT_Byte*>(made->data.data());
    const bool opened = content
        ? FT_New_Memory_Face(state.library, bytes, FT_Long(made->data.size()), number, &made->face) == 0
        : FT_New_Face(state.library, path.c_str(), number, &made->face) == 0;
    if (!opened || !FT_IS_SCALABLE(made->face)) {
        logging::write("font " + path + ": missing, damaged or without outlines");
        made = nullptr;
    }
    return (state.faces[key] = std::move(made)).get();
}

// An alias wins over a file of the same name, and when its font won't open, the file isn't tried.
const fonts::Face* findFace(std::string_view name)
{
    readAliases();
    if (const auto alias = state.aliases.find(name); alias != state.aliases.end())
        return openFace(alias->second.path, alias->second.face, std::nullopt);
    if (auto content = files::read(name))
        return openFace(std::string(name), 0, std::move(content));
    return nullptr;
}

void setPixels(const fonts::Face& face, double pixels)
{
    if (face.pixels == pixels)
        return;
    face.pixels = pixels;
    // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: 17.5 pixels become
    // 1120.
    FT_Set_Char_Size(face.face, 0, std::max(1L, std::lround(pixels * 64)), 72, 72);
}

Coverage readBitmap(const FT_BitmapGlyph glyph)
{
    Coverage result{int(glyph->bitmap.width), int(glyph->bitmap.rows), glyph->left, glyph->top, {}};
    result.pixels.resize(std::size_t(result.width) * std::size_t(result.height));
    // Row by row, because FreeType's rows may be padded: the pitch, not the width, leads to the
    // next one.
    for (int y = 0; y < result.height; ++y)
        std::memcpy(&result.pixels[std::size_t(y) * std::size_t(result.width)],
            glyph->bitmap.buffer + std::ptrdiff_t(y) * glyph->bitmap.pitch, std::size_t(result.width));
    return result;
}

// A shadow's soft edge: a small bell-shaped blur, half a point wide.
Coverage blurred(const Coverage& sharp)
{
    // One pixel larger on every side, for what the blur spreads outwards.
    Coverage soft{sharp.width + 2, sharp.height + 2, sharp.left - 1, sharp.top + 1, {}};
    soft.pixels.resize(std::size_t(soft.width) * std::size_t(soft.height));
    const auto at = [&](int x, int y) -> int {
        const bool inside = x >= 0 && y >= 0 && x < sharp.width && y < sharp.height;
        return inside ? sharp.pixels[std::size_t(y) * std::size_t(sharp.width) + std::size_t(x)] : 0;
    };
    for (int y = 0; y < soft.height; ++y)
        for (int x = 0; x < soft.width; ++x) {
            int sum = 0;
            // The weights 1, 6, 1 both ways add up to 64, so full coverage stays 255. A lone pixel
            // of 255 becomes 143 in the middle, 23 beside it and 3 at the corners.
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx)
                    sum += at(x - 1 + dx, y - 1 + dy) * (dx ? 1 : 6) * (dy ? 1 : 6);
            soft.pixels[std::size_t(y) * std::size_t(soft.width) + std::size_t(x)] = std::uint8_t(sum / 64);
        }
    return soft;
}

Coverage rasterise(
    const fonts::Face& face, char32_t character, double pixels, fonts::Layer layer, double outline)
{
    setPixels(face, pixels);
    // Without hinting the shapes match the unhinted advances; without embedded bitmaps there is an
    // outline for the stroker to work on.
    if (FT_Load_Char(face.face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
        return {};
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face.face->glyph, &glyph) != 0)
        return {};
    if (layer == fonts::Layer::outline) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(state.library, &stroker);
        FT_Stroker_Set(
            stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps only the outer border, which gives a solid, fattened letter, not a ring; the fill
        // is drawn over it.
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    Coverage result;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0)
        result = readBitmap(reinterpret_cast<FT_BitmapGlyph>(glyph));
    // A successful conversion has already released the outline and put the bitmap in `glyph`;
    // after a failure it is still the outline. Either way one release is due.
    FT_Done_Glyph(glyph);
    return layer == fonts::Layer::shadow && result.width > 0 ? blurred(result) : result;
}

// The page with room for the size, its pen moved there; one free pixel stays around each glyph.
Page& pageFor(int width, int height)
{
    // Starts a new shelf when the row is full: at x 1000 a glyph 30 wide goes to x 0, below the
    // tallest of the old shelf. A fresh page always fits, as store() turns away anything larger
    // than a page.
    const auto fits = [&](Page& page) {
        if (page.x + width > pageSide) {
            page.shelf += page.shelfHeight;
            page.x = page.shelfHeight = 0;
        }
        return page.shelf + height <= pageSide;
    };
    if (!state.pages.empty() && fits(state.pages.back()))
        return state.pages.back();
    if (state.pages.size() >= pagesKept) {
        // Both go together, else cached glyphs would go on handing out places on the old pages.
        state.pages.clear();
        state.glyphs.clear();
    }
    state.pages.push_back({textures::createPage(pageSide, pageSide)});
    return state.pages.back();
}

fonts::Glyph store(const Coverage& coverage)
{
    // Blanks and pictures too large for a page get a glyph without a page, which glyph() caches
    // like any other.
    fonts::Glyph glyph;
    if (coverage.width == 0 || coverage.height == 0 || coverage.width + 2 > pageSide
        || coverage.height + 2 > pageSide)
        return glyph;
    const int width = coverage.width + 2, height = coverage.height + 2;
    Page& page = pageFor(width, height);
    std::vector<std::uint8_t> pixels(std::size_t(width) * std::size_t(height) * 4, 0);
    // White throughout, with the coverage as alpha, so the corners' colour can tint it; the free
    // border is white too, at alpha 0.
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        pixels[i] = pixels[i + 1] = pixels[i + 2] = 255;
    for (int y = 0; y < coverage.height; ++y)
        for (int x = 0; x < coverage.width; ++x)
            pixels[(std::size_t(y + 1) * std::size_t(width) + std::size_t(x + 1)) * 4 + 3]
                = coverage.pixels[std::size_t(y) * std::size_t(coverage.width) + std::size_t(x)];
    textures::writePage(*page.texture, page.x, page.shelf, width, height, pixels.data());

    glyph.page = page.texture;
    glyph.left = float(coverage.left - 1);
    // With a top of 20 and 24 rows the letter ends 4 below the pen, so the box with its border
    // runs from -5 to 21.
    glyph.bottom = float(coverage.top - coverage.height - 1);
    glyph.width = float(width);
    glyph.height = float(height);
    glyph.u0 = float(page.x) / pageSide;
    glyph.v0 = float(page.shelf) / pageSide;
    glyph.u1 = float(page.x + width) / pageSide;
    glyph.v1 = float(page.shelf + height) / pageSide;
    page.x += width;
    page.shelfHeight = std::max(page.shelfHeight, height);
    return glyph;
}

}

namespace fonts {

void setAlias(std::string_view name, std::string_view path, int face)
{
    state.aliases.insert_or_assign(std::string(name), Alias{std::string(path), face, false});
    // All names, not just this one: others may have been resolved through the game's font.
    state.byName.clear();
}

const Face* face(std::string_view name)
{
    if (const auto known = state.byName.find(name); known != state.byName.end())
        return known->second;
    const Face* found = findFace(name);
    // Recurses once at most, since the inner call has the game font's own name. A null result is
    // remembered as well.
    if (!found && name != gameFont)
        found = face(gameFont);
    if (!found)
        logging::write("no font for " + std::string(name) + ", neither a file nor in fonts.json");
    state.byName.emplace(name, found);
    return found;
}

double advance(const Face& face, char32_t character)
{
    const auto [entry, isNew] = face.advances.try_emplace(character, 0);
    if (isNew) {
        const FT_UInt glyph = FT_Get_Char_Index(face.face, character);
        // Unscaled metrics are in font units: 500 of 1000 an em give 0.5, thus 12 points at size
        // 24. This leaves the size set by setPixels() alone.
        if (glyph != 0 && FT_Load_Glyph(face.face, glyph, FT_LOAD_NO_SCALE) == 0)
            entry->second = double(face.face->glyph->metrics.horiAdvance) / face.face->units_per_EM;
    }
    return entry->second;
}

Glyph glyph(const Face& face, char32_t character, double pixels, Layer layer, double outline)
{
    const GlyphKey key{&face, character, int(std::lround(pixels * 4)), int(std::lround(outline * 4)), layer};
    if (const auto known = state.glyphs.find(key); known != state.glyphs.end())
        return known->second;
    const Glyph made = store(rasterise(face, character, pixels, layer, outline));
    state.glyphs.emplace(key, made); // after store, which may have begun a new set of pages
    return made;
}

double textWidth(std::string_view text, std::string_view font, double size)
{
    const Face* const found = face(font);
    if (!found)
        return 0;
    double width = 0;
    // Adds plain advances without kerning, as TextBlock does, so both measure a line alike.
    for (const char32_t character : text::characters(text))
        width += advance(*found, character) * size;
    return width;
}

}
