/*
 * Finds, counts and changes the entries of a list by the value of one field. The search is done in
 * getTableCell; placeOf turns its answer into a place counted from 1, with 0 for none, which
 * removing and changing counts rely on. These work on the given list itself, while byId and merged
 * make new ones.
 */
#include "foundation/user/lists.h"

#include <limits>

namespace {

// Numbers may be written as texts. Long ids are 8 bytes, which are no number: they equal only themselves.
bool isSame(const Value& a, const Value& b)
{
    // NaN doesn't equal even itself, so two different texts that aren't numbers don't match, while
    // "7" matches 7.
    constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
    return a == b || a.number(notANumber) == b.number(notANumber);
}

}

Value Global_Config::getTableCell(
    const Value& table, std::string_view field, const Value& wanted, bool wantKey)
{
    std::size_t place = 0;
    for (const Value& entry : table) {
        ++place;
        // An entry without the field mustn't match when nothing is wanted.
        if (!entry.has(field) || !isSame(entry[field], wanted))
            continue;
        if (!wantKey)
            return entry;
        return table.kind() == Value::Kind::list ? Value(place) : Value(table.keyAt(place));
    }
    return {};
}

namespace lists {

std::size_t placeOf(const Value& list, std::string_view field, const Value& id)
{
    return std::size_t(Global_Config::getTableCell(list, field, id, true).integer());
}

bool remove(const Value& list, std::string_view field, const Value& id)
{
    const std::size_t place = placeOf(list, field, id);
    if (place > 0)
        list.removeAt(place);
    return place > 0;
}

Value byId(const Value& list, std::string_view field)
{
    const Value all = Value::record();
    for (const Value& entry : list)
        all.set(entry[field].number(), entry);
    return all;
}

double countOf(const Value& items, const Value& id)
{
    return Global_Config::getTableCell(items, "item_template_id", id)["item_count"].number();
}

void setCount(const Value& items, const Value& id, double count)
{
    const std::size_t place = placeOf(items, "item_template_id", id);
    if (place > 0 && count > 0)
        items.at(place).set("item_count", count);
    else if (place > 0)
        items.removeAt(place);
}

bool changeCount(const Value& items, const Value& id, double by)
{
    // Asked first, for the change may remove the entry: 3 changed by -3 is gone, yet the caller
    // hears that it was there.
    const bool isThere = placeOf(items, "item_template_id", id) > 0;
    setCount(items, id, countOf(items, id) + by);
    return isThere;
}

// Items 7, 8, 7 with counts 2, 1, 3 become 7 with 5 and 8 with 1, in the order in which each id
// first came.
Value merged(const Value& items)
{
    const Value all = Value::list();
    for (const Value& item : items) {
        const Value id = item["item_template_id"], count = item["item_count"];
        if (!changeCount(all, id, count.number()))
            all.push({{"item_template_id", id}, {"item_count", count}});
    }
    return all;
}

}
