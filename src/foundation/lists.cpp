/*
 * Finds, removes and recounts records in a list by their id. Places count from 1, and 0 stands for
 * an absent record.
 */
#include "foundation/lists.h"

#include "foundation/global_config.h"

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

double countOf(const Value& items, const Value& id)
{
    return Global_Config::getTableCell(items, "item_template_id", id)["item_count"].number();
}

// A count of 0 or less removes the item. An item that isn't in the list isn't added.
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
    // Asked before setCount, which may remove the item: taking 3 from 3 deletes it, and the answer
    // is still true.
    const bool isThere = placeOf(items, "item_template_id", id) > 0;
    setCount(items, id, countOf(items, id) + by);
    return isThere;
}

}
