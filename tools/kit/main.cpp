// Builds the stand-in asset package from the plain lists in assets/: kit ASSETS_DIR OUT_DIR STAMP. The stamp
// is there once nothing is left to be made or mended, and until then every build calls the kit again.
#include <exception>
#include <filesystem>
#include <iostream>
#include <iterator>

#include "core/files.h"
#include "fonts.h"
#include "layouts.h"
#include "package.h"
#include "pictures.h"
#include "plain.h"
#include "protos.h"
#include "skeletons.h"
#include "sounds.h"
#include "tables.h"

namespace {

// One for each form of asset. To add a form, write its module and enter it here.
constexpr std::vector<Product> (*forms[])(const std::string& assets) = {
    pictures::products,
    plain::products,
    layouts::products,
    fonts::products,
    skeletons::products,
    sounds::products,
    protos::products,
    tables::products,
};

std::vector<Product> everything(const std::string& assets)
{
    std::vector<Product> products;
    for (const auto form : forms) {
        std::vector<Product> more = form(assets);
        products.insert(
            products.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
    }
    return products;
}

// Remarks come last, where they are read. They never stop a build: texts are measured with the system's font,
// and another version of it may need more room.
bool build(const std::string& assets, const std::string& folder, const std::string& stamp)
{
    // As old as the start, so that a list which is saved meanwhile counts as newer.
    const std::string begun = stamp + ".begun";
    files::writeExact(begun, "");
    std::filesystem::remove(stamp);
    const package::Outcome outcome = package::build(folder, everything(assets));
    if (!outcome.remarks.empty())
        std::cerr << "This doesn't stop the game, but every build says it until it is mended:\n"
                  << outcome.remarks;
    else if (outcome.failures == 0)
        std::filesystem::rename(begun, stamp);
    return outcome.failures == 0;
}

}

int main(int count, char** arguments)
{
    if (count != 4) {
        std::cerr << "usage: kit ASSETS_DIR OUT_DIR STAMP\n";
        return 2;
    }
    try {
        return build(arguments[1], arguments[2], arguments[3]) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "kit: " << error.what() << '\n';
        return 1;
    }
}
