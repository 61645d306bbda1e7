/*
 * Turns the lists of wanted pictures into products for the package, each with a recipe text and a
 * function that draws it later. The style tables are loaded first, as drawing relies on them; then
 * each list is read, its entries are completed from the families and written out as recipes.
 * Entries of a sheet are gathered by sheet, the others by equal recipe. The functions that draw
 * hold nothing but copied strings and parse them anew, so they can run on any thread.
 */
#include "pictures.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <future>
#include <map>
#include <optional>
#include <stdexcept>
#include <thread>
#include <utility>

#include "clubs.h"
#include "core/files.h"
#include "core/json.h"
#include "icons.h"
#include "lists.h"
#include "sheet.h"
#include "wish.h"

namespace {

std::vector<std::string> listFiles(const std::string& folder)
{
    std::vector<std::string> found;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == ".json")
            found.push_back(file.path());
    // A directory is read in no fixed order. Sorted, the joined style texts and the order of
    // entries stay the same from run to run, and so do the recipes made of them.
    std::ranges::sort(found);
    return found;
}

// A record is what is wanted; a list of two numbers just gives the size.
Value asRecord(const Value& wanted)
{
    return wanted.kind() == Value::Kind::list ? Value{{"size", wanted}} : wanted;
}

std::vector<lists::Entry> readList(const std::string& file, const Value& families)
{
    std::vector<lists::Entry> entries;
    // Whatever goes wrong in an entry is thrown again with its file and pattern in front, so the
    // message leads to the place in the list.
    const auto add = [&](std::string_view pattern, const Value& wanted, std::string_view sheet) {
        try {
            for (lists::Entry& entry : lists::expand(pattern, asRecord(wanted))) {
                entry.wanted = lists::complete(entry, families);
                entry.sheet = sheet;
                entry.list = file;
                entries.push_back(std::move(entry));
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(file + ": \"" + std::string(pattern) + "\": " + error.what());
        }
    };
    // A key that ends in .plist is a sheet, and its fields are the patterns of its frames. "about"
    // is passed over at this level only, not within a sheet.
    for (const auto& [pattern, wanted] : lists::read(file).fields())
        if (pattern.ends_with(".plist"))
            for (const auto& [framePattern, frame] : wanted.fields())
                add(framePattern, frame, pattern);
        else if (pattern != "about")
            add(pattern, wanted, "");
    return entries;
}

Canvas drawn(const std::string& recipe)
{
    // Parsing here gives each call a Value of its own, which drawing on several threads needs. A
    // size that is not given comes from the kind.
    const Value wanted = json::parse(recipe).value.value_or(Value());
    const Kind& kind = kinds::find(wanted["draw"].text());
    const Wish wish(
        wanted, wanted["size"].at(1).number(kind.width), wanted["size"].at(2).number(kind.height));
    Canvas canvas(static_cast<int>(wish.width), static_cast<int>(wish.height));
    kinds::draw(canvas, wish);
    return canvas;
}

// The pictures of a sheet are drawn on several threads; the order in the list stays.
std::vector<PackageFile> drawnSheet(
    const std::string& name, const std::vector<std::pair<std::string, std::string>>& recipes)
{
    // Each helper writes only to the slot of the index it has drawn, so no lock is needed and the
    // order stays. They are optional since a Canvas can't be made without a size.
    std::vector<std::optional<Canvas>> canvases(recipes.size());
    std::vector<std::future<void>> helpers;
    // Each next++ hands out an index once, so a helper that is done early just takes more.
    std::atomic<std::size_t> next = 0;
    for (unsigned n = 0; n < std::max(1u, std::thread::hardware_concurrency()); ++n)
        helpers.push_back(std::async(std::launch::async, [&] {
            for (std::size_t at = next++; at < recipes.size(); at = next++)
                canvases[at] = drawn(recipes[at].second);
        }));
    // All must have ended before the first get, which may throw: `next` is declared after the
    // helpers, so it would be gone before their destructors wait for threads that still use it.
    for (std::future<void>& helper : helpers)
        helper.wait();
    for (std::future<void>& helper : helpers)
        helper.get(); // passes on what went wrong
    std::vector<std::pair<std::string, Canvas>> all;
    for (std::size_t n = 0; n < recipes.size(); ++n)
        all.emplace_back(recipes[n].first, std::move(*canvases[n]));
    return sheet::pack(name, all);
}

}

namespace pictures {

std::vector<Product> products(const std::string& assets)
{
    const std::string folder = assets + "/pictures/", styles = folder + "style/";
    style::load(styles + "palette.json");
    icons::load(styles + "icons.json");
    icons::load(styles + "emblems.json");
    clubs::load(styles + "clubs.json");
    const Value families = lists::read(styles + "families.json");
    // Goes into every recipe, so a changed style makes all pictures anew. The families are left
    // out because completed entries already hold what they take from them.
    std::string common;
    for (const std::string& file : listFiles(styles))
        common += file.ends_with("families.json") ? "" : files::readExact(file).value_or("");

    std::vector<Product> products;
    // Keyed by sheet and name: "a.plist/x.png" and "/x.png" may both exist, a second "/x.png" may
    // not.
    std::map<std::string, std::string> listed;
    std::map<std::string, std::vector<std::string>>
        alike; // names by recipe: what looks the same is drawn once
    std::map<std::string, std::vector<std::pair<std::string, std::string>>> sheets;
    for (const std::string& file : listFiles(folder))
        for (const lists::Entry& entry : readList(file, families)) {
            // A name may stand once in each sheet, and once as a file of its own.
            if (const auto [first, isNew] = listed.emplace(entry.sheet + '/' + entry.name, file); !isNew)
                throw std::runtime_error(
                    entry.name + " is listed twice, in " + first->second + " and in " + file);
            const std::string recipe = json::write(entry.wanted);
            if (entry.sheet.empty())
                alike[recipe].push_back(entry.name);
            else
                sheets[entry.sheet].emplace_back(entry.name, recipe);
        }
    // Sheets take longest, so they come first.
    for (const auto& [name, recipes] : sheets) {
        // The frames' names count too, as they become part of the sheet.
        std::string all = common;
        for (const auto& [frame, recipe] : recipes)
            all += frame + recipe;
        products.push_back({name, std::move(all), [name, recipes] { return drawnSheet(name, recipes); }});
    }
    for (const auto& [recipe, names] : alike) {
        std::string all = common + recipe;
        for (const std::string& name : names)
            all += name;
        // Names and recipe are copied, since the maps are gone when this runs. The picture is
        // drawn once and its bytes are stored under each name.
        products.push_back({names.front(), std::move(all), [names, recipe] {
                                const std::string png = drawn(recipe).png();
                                std::vector<PackageFile> files;
                                for (const std::string& name : names)
                                    files.push_back({name, png});
                                return files;
                            }});
    }
    return products;
}

}
