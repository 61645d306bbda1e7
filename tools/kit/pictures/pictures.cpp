/*
 * Reads the picture lists and turns them into products, each with a text made of style files and
 * recipes and a function that draws it later. readLists() writes what an entry wants as JSON text,
 * the recipe, and sorts the entries into sheets and single files. The recipe is both the key that
 * brings equal pictures together and what drawn() parses when the picture is made. products()
 * loads palette, icons and clubs first, since the draw functions look them up by name.
 */
#include "pictures.h"

#include <algorithm>
#include <atomic>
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

using Names = std::vector<std::string>;
using Recipes = std::vector<std::pair<std::string, std::string>>; // names with what is wanted, as text

// How many pieces a large picture is cut into, side by side and one below the other.
struct Pieces {
    explicit Pieces(const Value& wanted)
        : across(wanted["pieces"].at(1).integer(1))
        , down(wanted["pieces"].at(2).integer(1))
    {
    }
    int across, down;
};

Canvas drawn(const std::string& recipe)
{
    const Value wanted = json::parse(recipe).value.value_or(Value());
    const Kind& kind = kinds::find(wanted["draw"].text());
    const Pieces pieces(wanted);
    // The size is that of one piece, with the kind's own as fallback: an arena of 1136 by 640 in 2
    // by 1 pieces becomes one canvas of 2272 by 640.
    const Wish wish(wanted, wanted["size"].at(1).number(kind.width) * pieces.across,
        wanted["size"].at(2).number(kind.height) * pieces.down);
    Canvas canvas(static_cast<int>(wish.width), static_cast<int>(wish.height));
    kinds::draw(canvas, wish);
    return canvas;
}

// Row by row, each under its name.
std::vector<PackageFile> cut(const Canvas& whole, const Pieces& pieces, const Names& names)
{
    // readLists() gathers the names of equal recipes in the order of the lists, so that order
    // decides which piece a name gets. 3 across and 2 down need exactly six names.
    if (names.size() != static_cast<std::size_t>(pieces.across * pieces.down))
        throw std::runtime_error(names.front() + " needs a name for each of its pieces");
    const int width = whole.width() / pieces.across, height = whole.height() / pieces.down;
    std::vector<PackageFile> files;
    for (const std::string& name : names) {
        const int n = static_cast<int>(files.size());
        Canvas piece(width, height);
        // With 3 across, n = 4 is column 1 of row 1: the whole moves left by one width and up by
        // one height.
        piece.draw(whole, -(n % pieces.across) * width, -(n / pieces.across) * height);
        files.push_back({name, piece.png()});
    }
    return files;
}

// The pictures of a sheet are drawn on several threads; the order in the list stays.
std::vector<PackageFile> drawnSheet(const std::string& name, const Recipes& recipes)
{
    // Has its full length before the helpers start, and a helper writes only to the slot whose
    // number it took, so no lock is needed.
    std::vector<std::optional<Canvas>> canvases(recipes.size());
    std::vector<std::future<void>> helpers;
    std::atomic<std::size_t> next = 0;
    // hardware_concurrency() may answer 0; one helper still has to do the work then.
    for (unsigned n = 0; n < std::max(1u, std::thread::hardware_concurrency()); ++n)
        helpers.push_back(std::async(std::launch::async, [&] {
            // Draw functions run side by side here, so they may read the shared style but must not
            // change it.
            for (std::size_t at = next++; at < recipes.size(); at = next++)
                canvases[at] = drawn(recipes[at].second);
        }));
    // All helpers must be done before a get() can throw: they use next by reference, and leaving
    // early would end it while some still count with it.
    for (std::future<void>& helper : helpers)
        helper.wait();
    for (std::future<void>& helper : helpers)
        helper.get(); // passes on what went wrong
    std::vector<std::pair<std::string, Canvas>> all;
    for (std::size_t n = 0; n < recipes.size(); ++n)
        all.emplace_back(recipes[n].first, std::move(*canvases[n]));
    return sheet::pack(name, all);
}

struct Wanted {
    std::map<std::string, Recipes> sheets;
    std::map<std::string, Names> files; // by recipe: what looks the same is drawn once
};

Wanted readLists(const std::string& folder, const Value& families)
{
    Wanted wanted;
    std::map<std::string, std::string> listed;
    for (const std::string& file : lists::filesIn(folder))
        for (const lists::Entry& entry : lists::entries(file, families)) {
            // A name may stand once in each sheet, and once as a file of its own.
            if (const auto [first, isNew] = listed.emplace(entry.sheet + '/' + entry.name, file); !isNew)
                throw std::runtime_error(
                    entry.name + " is listed twice, in " + first->second + " and in " + file);
            const std::string recipe = json::write(entry.wanted);
            if (entry.sheet.empty())
                wanted.files[recipe].push_back(entry.name);
            else
                wanted.sheets[entry.sheet].emplace_back(entry.name, recipe);
        }
    return wanted;
}

// The lists are gone by the time the sheet is drawn, so the function holds copies. Frame names go
// into the text too, so a renamed frame changes it.
Product sheetProduct(const std::string& name, const Recipes& recipes, std::string style)
{
    for (const auto& [frame, recipe] : recipes)
        style += frame + recipe;
    return {name, std::move(style), [name, recipes] { return drawnSheet(name, recipes); }};
}

// Three names with one recipe give one drawing and three files with the same bytes; with pieces,
// each name gets its own part instead. The first name stands for the product.
Product fileProduct(const std::string& recipe, const Names& names, std::string style)
{
    style += recipe;
    for (const std::string& name : names)
        style += name;
    return {names.front(), std::move(style), [names, recipe] {
                const Canvas picture = drawn(recipe);
                const Value wanted = json::parse(recipe).value.value_or(Value());
                if (wanted.has("pieces"))
                    return cut(picture, Pieces(wanted), names);
                const std::string png = picture.png();
                std::vector<PackageFile> files;
                for (const std::string& name : names)
                    files.push_back({name, png});
                return files;
            }};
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
    std::string style; // all pictures change with it; the families are in their recipes already
    for (const std::string& file : lists::filesIn(styles))
        style += file.ends_with("families.json") ? "" : files::readExact(file).value_or("");

    const Wanted wanted = readLists(folder, lists::readFamilies(assets));
    std::vector<Product> products;
    for (const auto& [name, recipes] : wanted.sheets) // they take longest, so they come first
        products.push_back(sheetProduct(name, recipes, style));
    for (const auto& [recipe, names] : wanted.files)
        products.push_back(fileProduct(recipe, names, style));
    return products;
}

}
