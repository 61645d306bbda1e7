/*
 * Chooses and sorts what a page of the catalogue lists. filters gives the choices for the page,
 * and entries takes one of them, walks the page's table, keeps the rows that belong there and
 * match the filter's code, and returns their ids in order. An empty code lets all rows of the page
 * through.
 */
#include "attic/catalogue/entries.h"

#include <algorithm>
#include <array>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"

namespace catalogue {

namespace {

constexpr std::array<Filter, 6> positions{{
    {"全部", ""},
    {"中锋", "C"},
    {"大前", "PF"},
    {"小前锋", "SF"},
    {"分卫", "SG"},
    {"控卫", "PG"},
}};
constexpr std::array<Filter, 7> types{{
    {"全部", ""},
    {"护具", "护具"},
    {"身体", "身体"},
    {"戒指", "戒指"},
    {"头部", "头部"},
    {"衣服", "衣服"},
    {"鞋", "鞋"},
}};
constexpr std::array<std::string_view, 4> ranks{"S", "A", "B", "C"};

const Value& tableOf(Page page)
{
    return page == Page::players ? global_data::player_only_data
        : page == Page::generals ? global_data::activeSkill_data
                                 : global_data::equip;
}

bool belongs(Page page, const Value& row)
{
    // Both equipment pages read one table, and this comparison puts each row on exactly one of
    // them.
    return page == Page::players || page == Page::generals
        || IconManager::isGodMysical(row) == (page == Page::godEquipment);
}

bool passes(Page page, const Value& row, std::string_view code)
{
    const auto says = [&](std::string_view column) { return row[column].text() == code; };
    return code.empty()
        || (page == Page::players        ? says("position") || says("position2")
                : page == Page::generals ? says("POS")
                                         : says("type"));
}

// Lower ones come first.
double orderOf(Page page, const Value& row)
{
    // S gives 0 and C gives 3. An unknown rank gives 4, the end of the list, and so comes last.
    if (page == Page::players)
        return double(std::ranges::find(ranks, row["rank"].text()) - ranks.begin());
    // Negated, so that grade 5 comes before grade 3.
    return page == Page::generals ? 0 : -row["grade"].number();
}

}

std::span<const Filter> filters(Page page)
{
    if (page == Page::equipment)
        return types;
    // The first filter, for all, is the only one on the godEquipment page.
    return std::span(positions).first(page == Page::godEquipment ? 1 : positions.size());
}

std::vector<Value> entries(Page page, const Filter& filter)
{
    std::vector<std::pair<double, double>> found; // with their ids
    for (const auto& [id, row] : tableOf(page).fields())
        if (belongs(page, row) && passes(page, row, filter.code))
            found.emplace_back(orderOf(page, row), Value(id).number());
    // Entries of equal order are sorted by id, which for generals decides alone.
    std::ranges::sort(found);
    std::vector<Value> ids;
    for (const auto& [order, id] : found)
        ids.emplace_back(id);
    return ids;
}

}
