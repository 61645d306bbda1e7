// Builds the stand-in asset package from the plain lists in assets/: kit ASSETS_DIR OUT_DIR.
#include <exception>
#include <iostream>
#include <iterator>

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

}

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "usage: kit ASSETS_DIR OUT_DIR\n";
        return 2;
    }
    try {
        std::vector<Product> products;
        for (const auto form : forms) {
            std::vector<Product> more = form(arguments[1]);
            products.insert(
                products.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
        }
        return package::build(arguments[2], products) == 0 ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "kit: " << error.what() << '\n';
        return 1;
    }
}
