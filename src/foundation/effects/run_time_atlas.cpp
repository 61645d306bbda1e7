/*
 * Builds the text of a texture atlas out of single images, one page for each image, and writes it
 * to a file that a skeleton can use in place of its packaged atlas. The create functions collect
 * entries through entryOf, which loads an image to learn its size and answers "" when that fails.
 * They pass the joined text to run_time_atlas::write, which puts a base atlas behind it if one is
 * named. All of them write the same file, so the result of one call is replaced by the next
 * successful one.
 */
#include "foundation/effects/run_time_atlas.h"

#include "core/files.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/pictures/texture.h"

namespace {

constexpr std::string_view atlasFile = "tmp.atlas";
// The page is exactly as large as its one region, so the same width and height go in three times.
// The empty line at the end closes the page, so entries can be joined without a separator.
constexpr std::string_view entryPattern = "%s\n"
                                          "size: %d,%d\n"
                                          "format: MARK_FOR_NON_PREMUL_ALPHA\n"
                                          "filter: Linear,Linear\n"
                                          "repeat: none\n"
                                          "%s\n"
                                          "  rotate: false\n"
                                          "  xy: 0, 0\n"
                                          "  size: %d, %d\n"
                                          "  orig: %d, %d\n"
                                          "  offset: 0, 0\n"
                                          "  index: -1\n"
                                          "\n";
constexpr int clubs = 30, teams = 2, positions = 5;

enum class Source {
    packaged,
    rewritten // the file may have changed since it was last shown
};

// "" and a line in the log when the image doesn't load.
std::string entryOf(
    const std::string& image, std::string_view region, Source source, std::string_view complaint)
{
    // A rewritten image keeps its file name, so the texture loaded under that name has to go
    // first, or the old picture could be shown.
    if (source == Source::rewritten)
        textures::drop(image);
    if (const TexturePtr texture = textures::load(image))
        return run_time_atlas::entry(image, region, texture->size());
    logging::write(complaint);
    return "";
}

}

namespace run_time_atlas {

std::string entry(std::string_view image, std::string_view region, Size size)
{
    const double width = size.width, height = size.height;
    return text::format(entryPattern, {image, width, height, region, width, height, width, height});
}

std::string write(std::string_view entries, std::string_view baseAtlas)
{
    if (entries.empty())
        return "";
    std::string content(entries);
    if (!baseAtlas.empty()) {
        const std::optional<std::string> base = files::read(baseAtlas);
        // Answering before anything is written leaves the atlas file as it was.
        if (!base) {
            logging::write("there is no atlas " + std::string(baseAtlas));
            return "";
        }
        content += '\n' + *base;
    }
    if (files::write("tmp/" + std::string(atlasFile), content))
        return std::string(atlasFile);
    logging::write(std::string(atlasFile) + " can't be written");
    return "";
}

}

namespace cFX {

std::string createAtlasFile(
    std::string_view baseAtlas, std::string_view region, std::string_view image, std::optional<int> count)
{
    constexpr std::string_view ending = ".png";
    const std::string complaint = text::format("!!!! create %s failed !!!!", {baseAtlas});
    std::string entries;
    const auto add = [&](const std::string& file, const std::string& place) {
        const std::string entry = entryOf(file, place, Source::rewritten, complaint);
        // A failed image adds nothing, not even the line break. If all fail, entries stays empty
        // and write answers "".
        if (!entry.empty())
            entries += '\n' + entry;
    };
    if (!count)
        add(std::string(image), std::string(region));
    // Cuts the last four characters: "item.png" becomes "item", then item1.png. The min keeps the
    // length from wrapping below zero for shorter names.
    const std::string_view stem = image.substr(0, image.size() - std::min(image.size(), ending.size()));
    // Without a count the loop doesn't run, as the single image is already added. A count of 0
    // adds nothing at all.
    for (int i = 1; i <= count.value_or(0); ++i)
        add(text::format("%s%d.png", {stem, i}), text::format("%s%d", {region, i}));
    return run_time_atlas::write(entries, baseAtlas);
}

std::string createDrawCardAtlasFile(std::optional<int> card)
{
    if (!card)
        return "";
    return run_time_atlas::write(entryOf(text::format("tmp_card_img_%d.png", {*card}), "003",
                                     Source::rewritten, "!!!! createDrawCardAtlasFile failed !!!!"),
        "choukaxin.atlas");
}

std::string createTeamSelectAtlasFile()
{
    std::string entries;
    for (int club = 1; club <= clubs; ++club) {
        const std::string logo = text::format("JRV-Newbie-LOGO-%d-ip", {club});
        // A logo that doesn't load is left out and the others still count.
        entries += entryOf(logo + ".png", "qiudui_log/" + logo, Source::packaged,
            "!!!! createTeamSelectAtlasFile failed !!!!");
    }
    return run_time_atlas::write(entries);
}

std::string createVSAtlasFile()
{
    std::string entries;
    const auto add = [&](const std::string& image, const std::string& region) {
        entries += entryOf(image, region, Source::rewritten, "!!!! createVSAtlasFile failed !!!!");
    };
    for (int team = 1; team <= teams; ++team) {
        for (int position = 1; position <= positions; ++position)
            add(text::format("tmp_img_vs_%d%d.png", {team, position}),
                text::format("VS/%d%d", {team, position}));
        // Team 2 gives tmp_img_vs_21.png to tmp_img_vs_25.png for VS/21 to VS/25, and then its
        // team picture for VS/b.
        add(text::format("tmp_img_team_%d.png", {team}), team == 1 ? "VS/a" : "VS/b");
    }
    return run_time_atlas::write(entries, "VS.atlas");
}

}
