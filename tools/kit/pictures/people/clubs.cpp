/*
 * Keeps one list of clubs, which load fills from the rows "1", "2" and so on up to the first gap.
 * find reads it by number and divides by its length, so load has to come first. A further load
 * appends, which can move the clubs and end the references that find gave out.
 */
#include "clubs.h"

#include <cstdlib>
#include <stdexcept>
#include <vector>

#include "lists.h"
#include "style.h"

namespace {

std::vector<Club> all;

}

namespace clubs {

void load(const std::string& file)
{
    const Value rows = lists::read(file);
    for (int n = 1; rows.has(std::to_string(n)); ++n) {
        const Value row = rows[n];
        const Value kit = row["jersey"].empty() ? Value::list({row["main"], row["second"]}) : row["jersey"];
        all.push_back({row["name"].text(), row["emblem"].text(), row["shape"].text(),
            style::colour(row["main"].text()), style::colour(row["second"].text()),
            style::colour(kit.at(1).text()), style::colour(kit.at(2).text())});
    }
    if (all.empty())
        throw std::runtime_error(file + " has no club 1");
}

const Club& find(std::string_view number)
{
    const int n = std::atoi(std::string(number).c_str());
    // atoi gives 0 for text that is no number, so that ends here too.
    if (n < 1)
        throw std::runtime_error("there is no club \"" + std::string(number) + '"');
    return all[static_cast<std::size_t>(n - 1) % all.size()];
}

}
